#include "animated-image/stripedPng.h"

#include "animated-image/PngChunks.h"
#include "platform/foundation/inParallel.h"
#include "platform/graphics/CGImage.h"

#include <QtEndian>

#include <zlib.h>

namespace {

constexpr int rowsOfStripe = 128;
constexpr int fastest = 1;
constexpr uchar paeth = 4;

struct Stripe {
    QByteArray packed;
    uLong checksum = 0;
    qsizetype length = 0;
};

int bytesOf(QImage::Format format) {
    return format == QImage::Format_Grayscale8 ? 1 : format == QImage::Format_RGB888 ? 3 : 4;
}

// What is left of a row once each byte is guessed from those at the left, above and between them.
void filter(const uchar* row, const uchar* above, uchar* to, int length, int pixel) {
    for (int i = 0; i < pixel; ++i)
        to[i] = uchar(row[i] - above[i]);
    for (int i = pixel; i < length; ++i) {
        const int left = row[i - pixel], up = above[i], corner = above[i - pixel];
        const int toLeft = std::abs(up - corner), toUp = std::abs(left - corner);
        const int toCorner = std::abs(left + up - 2 * corner);
        const int guess = toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner;
        to[i] = uchar(row[i] - guess);
    }
}

// Beginning with the row above, if there is one.
QByteArray filtered(const QImage& image, QImage::Format format, int first, int count) {
    const int before = first > 0 ? 1 : 0;
    const QImage rows =
        QImage(image.constScanLine(first - before), image.width(), count + before, image.bytesPerLine(), image.format())
            .convertToFormat(format);
    const int pixel = bytesOf(format), length = image.width() * pixel;
    const QByteArray nothing(length, '\0');
    QByteArray bytes(qsizetype(count) * (length + 1), Qt::Uninitialized);
    auto* to = reinterpret_cast<uchar*>(bytes.data());
    for (int y = 0; y < count; ++y, to += length + 1) {
        const int row = y + before;
        to[0] = paeth;
        filter(rows.constScanLine(row),
               row > 0 ? rows.constScanLine(row - 1) : reinterpret_cast<const uchar*>(nothing.constData()), to + 1,
               length, pixel);
    }
    return bytes;
}

// The stripes follow each other as if they had been packed at once.
Stripe packed(const QByteArray& bytes, bool isLast) {
    z_stream stream{};
    if (deflateInit2(&stream, fastest, Z_DEFLATED, -MAX_WBITS, MAX_MEM_LEVEL, Z_RLE) != Z_OK) return {};
    Stripe stripe{.checksum = adler32_z(1, reinterpret_cast<const Bytef*>(bytes.constData()), bytes.size()),
                  .length = bytes.size()};
    stripe.packed.resize(qsizetype(deflateBound(&stream, uLong(bytes.size()))) + 16);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.constData()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(stripe.packed.data());
    stream.avail_out = uInt(stripe.packed.size());
    deflate(&stream, isLast ? Z_FINISH : Z_SYNC_FLUSH);
    stripe.packed.truncate(stripe.packed.size() - stream.avail_out);
    deflateEnd(&stream);
    return stripe;
}

QByteArray bigEndian(quint32 number) {
    QByteArray bytes(4, Qt::Uninitialized);
    qToBigEndian(number, bytes.data());
    return bytes;
}

} // namespace

QByteArray stripedPng(const Ref<CGImage>& image) {
    const QImage pixels = image->pixels();
    const auto format = image->isGray()     ? QImage::Format_Grayscale8
                        : image->hasAlpha() ? QImage::Format_RGBA8888
                                            : QImage::Format_RGB888;
    const int count = (pixels.height() + rowsOfStripe - 1) / rowsOfStripe;
    std::vector<Stripe> stripes(count);
    inParallel(count, [&](int number) {
        const int first = number * rowsOfStripe, rows = std::min(rowsOfStripe, pixels.height() - first);
        stripes[number] = packed(filtered(pixels, format, first, rows), number == count - 1);
    });

    uLong checksum = 1;
    for (const Stripe& stripe : stripes)
        checksum = adler32_combine(checksum, stripe.checksum, stripe.length);
    stripes.front().packed.prepend("\x78\x01");
    stripes.back().packed.append(bigEndian(quint32(checksum)));

    QByteArray file(pngSignature);
    const char kind = format == QImage::Format_Grayscale8 ? 0 : format == QImage::Format_RGB888 ? 2 : 6;
    const char header[] = {8, kind, 0, 0, 0};
    appendPngChunk(file, "IHDR",
                   bigEndian(quint32(pixels.width())) + bigEndian(quint32(pixels.height())) +
                       QByteArray(header, sizeof header));
    appendPngChunk(file, "sRGB", QByteArray(1, '\0'));
    for (const Stripe& stripe : stripes)
        appendPngChunk(file, "IDAT", stripe.packed);
    appendPngChunk(file, "IEND", QByteArray());
    return file;
}
