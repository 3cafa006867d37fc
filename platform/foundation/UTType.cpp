#include "platform/foundation/UTType.h"

#include <QStringList>

namespace {

struct Row {
    const char* identifier;
    const char* parent;
    // The first one is for new files.
    const char* extensions;
    const char* mimeType;
};

constexpr char image[] = "public.image", movie[] = "public.movie";

constexpr Row table[] = {
    {"public.jpeg", image, "jpg jpeg jfif", "image/jpeg"},
    {"public.png", image, "png", "image/png"},
    {"public.heic", image, "heic heif", "image/heic"},
    {"public.avif", image, "avif", "image/avif"},
    {"com.compuserve.gif", image, "gif", "image/gif"},
    {"org.webmproject.webp", image, "webp", "image/webp"},
    {"public.tiff", image, "tiff tif", "image/tiff"},
    {"com.microsoft.bmp", image, "bmp", "image/bmp"},
    {"com.apple.quicktime-movie", movie, "mov qt", "video/quicktime"},
    {"public.mpeg-4", movie, "mp4 m4v", "video/mp4"},
    {"org.matroska.mkv", movie, "mkv", "video/x-matroska"},
    {"org.webmproject.webm", movie, "webm", "video/webm"},
    {"public.avi", movie, "avi", "video/x-msvideo"},
    {"public.3gpp", movie, "3gp 3g2", "video/3gpp"},
    {"public.mpeg-2-transport-stream", movie, "mts m2ts ts", "video/mp2t"},
};

template <class Test>
UTType find(Test test) {
    for (const Row& row : table) {
        const QStringList extensions = QString::fromLatin1(row.extensions).split(u' ');
        if (test(row, extensions)) return {row.identifier, row.parent, extensions.first(), row.mimeType};
    }
    return {};
}

} // namespace

UTType UTType::named(const QString& identifier) {
    return find([&](const Row& row, const QStringList&) { return identifier == QLatin1String(row.identifier); });
}

UTType UTType::ofMimeType(const QString& mimeType) {
    return find([&](const Row& row, const QStringList&) { return mimeType == QLatin1String(row.mimeType); });
}

UTType UTType::ofFile(const QString& fileName) {
    const QString extension = fileName.section(u'.', -1).toLower();
    return find([&](const Row&, const QStringList& extensions) { return extensions.contains(extension); });
}
