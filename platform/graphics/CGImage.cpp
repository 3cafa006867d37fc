#include "platform/graphics/CGImage.h"

#include "platform/graphics/Geometry.h"
#include "platform/graphics/ToQt.h"

#include <QtEndian>

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace {

QImage paintable(QImage image) {
    switch (image.format()) {
    case QImage::Format_Grayscale8:
    case QImage::Format_ARGB32_Premultiplied:
        return image;
    default:
        return std::move(image).convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                                        : QImage::Format_RGB32);
    }
}

// The same four bytes in reverse.
CGBitmapInfo reversed(CGBitmapInfo info) {
    using Order = CGBitmapInfo::ByteOrder;
    return {info.alpha, info.order == Order::big ? Order::little : Order::big};
}

void reversePixels(uchar* pixels, qsizetype count) {
    qbswap<4>(pixels, count, pixels);
}

// The average of two neighbours in each direction that is halved. A single last one stands for itself.
QImage halved(const QImage& image, bool across, bool down) {
    const auto half = [](int length, bool isHalved) { return isHalved ? (length + 1) / 2 : length; };
    QImage result(half(image.width(), across), half(image.height(), down), image.format());
    const int stepX = across ? 2 : 1, stepY = down ? 2 : 1;
    for (int y = 0; y < result.height(); ++y) {
        const auto row = [&](int line) {
            return reinterpret_cast<const std::uint32_t*>(image.constScanLine(std::min(line, image.height() - 1)));
        };
        const std::uint32_t *upper = row(y * stepY), *lower = row(y * stepY + stepY - 1);
        auto* target = reinterpret_cast<std::uint32_t*>(result.scanLine(y));
        for (int x = 0; x < result.width(); ++x) {
            const int left = x * stepX, right = std::min(left + stepX - 1, image.width() - 1);
            // Four bytes in two pairs, each sum with room to spare.
            const auto sum = [&](int shift) {
                const auto pair = [&](std::uint32_t pixel) { return pixel >> shift & 0x00ff00ff; };
                return (pair(upper[left]) + pair(upper[right]) + pair(lower[left]) + pair(lower[right]) + 0x00020002) >>
                           2 &
                       0x00ff00ff;
            };
            target[x] = sum(0) | sum(8) << 8;
        }
    }
    return result;
}

} // namespace

QImage::Format formatOf(CGBitmapInfo info) {
    using Alpha = CGBitmapInfo::Alpha;
    const bool isLittle = info.order == CGBitmapInfo::ByteOrder::little;
    switch (info.alpha) {
    case Alpha::premultipliedFirst:
        return isLittle ? QImage::Format_ARGB32_Premultiplied : QImage::Format_Invalid;
    case Alpha::first:
        return isLittle ? QImage::Format_ARGB32 : QImage::Format_Invalid;
    case Alpha::noneSkipFirst:
        return isLittle ? QImage::Format_RGB32 : QImage::Format_Invalid;
    case Alpha::premultipliedLast:
        return isLittle ? QImage::Format_Invalid : QImage::Format_RGBA8888_Premultiplied;
    case Alpha::last:
        return isLittle ? QImage::Format_Invalid : QImage::Format_RGBA8888;
    case Alpha::noneSkipLast:
        return isLittle ? QImage::Format_Invalid : QImage::Format_RGBX8888;
    case Alpha::gray:
        return QImage::Format_Grayscale8;
    }
    return QImage::Format_Invalid;
}

CGImage::CGImage(QImage pixels)
    : image(paintable(std::move(pixels))) {}

Ref<CGImage> CGImage::fromBytes(const QByteArray& bytes, int width, int height, qsizetype bytesPerRow,
                                CGBitmapInfo info) {
    const qsizetype used = qsizetype(width) * info.bytesPerPixel();
    if (width <= 0 || height <= 0 || bytesPerRow < used || (bytes.size() - used) / bytesPerRow < height - 1)
        return nullptr;
    if (bytes.size() < used) return nullptr;

    const bool isReversed = formatOf(info) == QImage::Format_Invalid;
    QImage image(width, height, formatOf(isReversed ? reversed(info) : info));
    if (image.isNull()) return nullptr;
    for (int y = 0; y < height; ++y) {
        std::memcpy(image.scanLine(y), bytes.constData() + y * bytesPerRow, used);
        if (isReversed) reversePixels(image.scanLine(y), width);
    }
    return make<CGImage>(std::move(image));
}

QByteArray CGImage::bytes(CGBitmapInfo info) const {
    const bool isReversed = formatOf(info) == QImage::Format_Invalid;
    const QImage converted = image.convertToFormat(formatOf(isReversed ? reversed(info) : info));
    const qsizetype used = qsizetype(width()) * info.bytesPerPixel();
    QByteArray result(used * height(), Qt::Uninitialized);
    for (int y = 0; y < height(); ++y)
        std::memcpy(result.data() + y * used, converted.constScanLine(y), used);
    if (isReversed) reversePixels(reinterpret_cast<uchar*>(result.data()), result.size() / 4);
    return result;
}

Ref<CGImage> CGImage::cropping(const CGRect& rect) const {
    const CGRect all(0, 0, width(), height());
    const CGRect inside = rect.integral().intersection(all);
    if (inside.isEmpty() || !std::isfinite(inside.width() * inside.height())) return nullptr;
    if (inside == all) return make<CGImage>(image);
    return make<CGImage>(image.copy(int(inside.minX()), int(inside.minY()), int(inside.width()), int(inside.height())));
}

QImage CGImage::reduced(int timesAcross, int timesDown) const {
    if (timesAcross == 0 && timesDown == 0 && !isGray()) return image;
    const std::lock_guard guard(lock);
    const auto make = [&](const auto& make, int across, int down) -> const QImage& {
        QImage& made = reductions[{across, down}];
        if (!made.isNull()) return made;
        if (across == 0 && down == 0) return made = isGray() ? image.convertToFormat(QImage::Format_RGB32) : image;
        return made = halved(make(make, std::max(across - 1, 0), std::max(down - 1, 0)), across > 0, down > 0);
    };
    return make(make, timesAcross, timesDown);
}
