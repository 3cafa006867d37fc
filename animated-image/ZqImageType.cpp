#include "animated-image/ZqImageType.h"

ZqImageType ZqDetectImageType(QByteArrayView data) {
    if (data.size() < 16) return ZqImageType::unknown;
    const auto begins = [&](QByteArrayView signature) { return data.startsWith(signature); };
    using namespace std::string_view_literals;
    if (begins("\0\0\1\0"sv) || begins("\0\0\2\0"sv)) return ZqImageType::ico;
    if (begins("II*\0"sv) || begins("MM\0*"sv)) return ZqImageType::tiff;
    if (begins("GIF8")) return ZqImageType::gif;
    if (begins("RIFF") && data.sliced(8).startsWith("WEBP")) return ZqImageType::webp;
    if (begins("\x89PNG\r\n\x1A\n")) return ZqImageType::png;
    if (begins("icns")) return ZqImageType::icns;
    for (const char* const bitmap : {"BA", "CI", "CP", "IC", "PI", "BM"}) {
        if (begins(bitmap)) return ZqImageType::bmp;
    }
    if (begins("\xFF\x4F")) return ZqImageType::jpeg2000;
    if (begins("\xFF\xD8\xFF")) return ZqImageType::jpeg;
    if (data.sliced(4).startsWith("jP  \r")) return ZqImageType::jpeg2000;
    return ZqImageType::unknown;
}
