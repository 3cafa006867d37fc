/*
 * Turns pictures into the bytes of files. A UIImage is first set upright and then handled like a
 * CGImage. PNG has a writer of its own, the other formats here share one helper around Qt's
 * writer, and for JPEG and BMP the picture is first laid on white.
 */
#include "platform/graphics/ImageData.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/PngBytes.h"
#include "platform/graphics/UIImage.h"

#include <QBuffer>
#include <QImageWriter>
#include <QPainter>

namespace {

QByteArray written(const QImage& image, const char* format, int quality) {
    QByteArray bytes;
    QBuffer buffer(&bytes);
    QImageWriter writer(&buffer, format);
    writer.setQuality(quality);
    // A write that fails midway gives an empty array, not half a file.
    return writer.write(image) ? bytes : QByteArray();
}

QImage onWhite(const Ref<CGImage>& image) {
    if (!image->hasAlpha()) return image->pixels();
    QImage pixels(image->pixels().size(), QImage::Format_RGB32);
    pixels.fill(Qt::white);
    QPainter(&pixels).drawImage(0, 0, image->pixels());
    return pixels;
}

} // namespace

QByteArray pngData(const Ref<CGImage>& image, PngSize size) {
    return pngBytes(image->pixels(), size == PngSize::small ? 2 : 1);
}

QByteArray pngData(const Ref<UIImage>& image) {
    return pngData(upright(image)->cgImage());
}

QByteArray jpegData(const Ref<CGImage>& image, double quality) {
    // Rounded, since 0.29 · 100 falls just short of 29 and would be cut to 28.
    return written(onWhite(image), "jpeg", int(std::lround(std::clamp(quality, 0.0, 1.0) * 100)));
}

QByteArray jpegData(const Ref<UIImage>& image, double quality) {
    return jpegData(upright(image)->cgImage(), quality);
}

QByteArray bmpData(const Ref<CGImage>& image) {
    return written(onWhite(image), "bmp", -1);
}

QByteArray icoData(const Ref<CGImage>& image) {
    const QSize size = image->pixels().size();
    // The longer side decides: 256 × 256 is written, 257 × 10 gives an empty array.
    return std::max(size.width(), size.height()) > 256 ? QByteArray() : written(image->pixels(), "ico", -1);
}
