/*
 * Brings bitmaps of many layouts into the few Qt formats that the painting code takes, and hands
 * them out again as bytes, crops and shrunk forms. `fromBytes` and `bytes` both ask `formatOf` for
 * a matching Qt format; where there is none, they work in the opposite byte order and reverse each
 * pixel. An image holds either a QImage or packed rows, and `pixels` hides which. After
 * construction only the table of reductions changes, so `reduced` takes the lock before it calls
 * `makeReduction`.
 */
#include "platform/graphics/CGImage.h"

#include "platform/graphics/Geometry.h"
#include "platform/graphics/ShrunkRows.h"
#include "platform/graphics/ToQt.h"

#include <QtEndian>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <numbers>
#include <vector>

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

} // namespace

// Format_Invalid tells the callers to reverse the pixels. Qt's ARGB32 is a 32-bit word, which a
// little-endian machine stores as B, G, R, A: alpha first in little order. RGBA8888 is defined by
// its bytes in memory, so it is the big one. Each four-byte layout has a format in exactly one
// order, hence `reversed` finds one.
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

bool isBearable(double width, double height) {
    // The sides alone would allow some 4.3 billion pixels, so the area has its own limit: 20000 ×
    // 6000 passes, 20000 × 7000 does not. NaN fails every comparison and is refused.
    constexpr double longest = 65535, most = 1 << 27;
    return width >= 1 && height >= 1 && width <= longest && height <= longest && width * height <= most;
}

CGImage::CGImage(QImage pixels)
    : image(paintable(std::move(pixels)))
    , size(image.size())
    , format(image.format())
    , key_(image.cacheKey()) {}

CGImage::CGImage(PackedPixels pixels)
    : packed(std::move(pixels))
    , size(packed->size())
    , format(packed->format())
    , key_(QImage(1, 1, format).cacheKey()) {}

QImage CGImage::pixels() const {
    return packed ? packed->image() : image;
}

Ref<CGImage> CGImage::fromBytes(const QByteArray& bytes, int width, int height, qsizetype bytesPerRow,
                                CGBitmapInfo info) {
    const qsizetype used = qsizetype(width) * info.bytesPerPixel();
    // The last row may end without its padding. 10 pixels of 4 bytes, 3 rows, 64 bytes a row: 168
    // bytes are enough, as (168 - 40) / 64 = 2, but 167 give 1. Dividing avoids a product that
    // might overflow.
    if (width <= 0 || height <= 0 || bytesPerRow < used || (bytes.size() - used) / bytesPerRow < height - 1)
        return nullptr;
    // Division rounds towards zero, so a single row that is too short gets through above: (39 -
    // 40) / 64 is 0.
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
    const QImage converted = pixels().convertToFormat(formatOf(isReversed ? reversed(info) : info));
    const qsizetype used = qsizetype(width()) * info.bytesPerPixel();
    QByteArray result(used * height(), Qt::Uninitialized);
    for (int y = 0; y < height(); ++y)
        std::memcpy(result.data() + y * used, converted.constScanLine(y), used);
    // Grey never arrives here, since it has a format in both orders; so four bytes a pixel holds,
    // and the rows lie without gaps.
    if (isReversed) reversePixels(reinterpret_cast<uchar*>(result.data()), result.size() / 4);
    return result;
}

Ref<CGImage> CGImage::cropping(const CGRect& rect) const {
    const CGRect all(0, 0, width(), height());
    const CGRect inside = rect.integral().intersection(all);
    if (inside.isEmpty() || !std::isfinite(inside.width() * inside.height())) return nullptr;
    if (inside == all) return make<CGImage>(pixels());
    return make<CGImage>(
        pixels().copy(int(inside.minX()), int(inside.minY()), int(inside.width()), int(inside.height())));
}

CGImage::Reduction CGImage::reduced(int stepsAcross, int stepsDown) const {
    if (stepsAcross == 0 && stepsDown == 0 && !isGray() && !packed) return {image};
    const std::lock_guard guard(lock);
    // The right side of an assignment runs first. Were the entry inserted before, `makeReduction`
    // would find it, still empty, and return it.
    return reductions[{stepsAcross, stepsDown}] = makeReduction(stepsAcross, stepsDown);
}

// With the lock held. By halves, and then by the square root of 2 where that is left. What lies between is made anew
// for the next size, or it would take more memory than all that is shown; only of large pictures that would be felt.
CGImage::Reduction CGImage::makeReduction(int across, int down) const {
    constexpr qsizetype large = 16'000'000; // bytes
    const auto known = reductions.find({across, down});
    if (known != reductions.end()) return known->second;
    if (across == 0 && down == 0) return {isGray() ? pixels().convertToFormat(QImage::Format_RGB32) : pixels()};

    const bool isHalf = across % 2 == 0 && down % 2 == 0;
    // Two steps are one halving, and an odd step comes last. A width of 101 at 5 steps goes 101,
    // 51, 26 and then 26 × 0.707 = 18.
    const Reduction larger = isHalf ? makeReduction(std::max(across - 2, 0), std::max(down - 2, 0))
                                    : makeReduction(across - across % 2, down - down % 2);
    const auto shorter = [isHalf](int length, int steps) {
        if (isHalf) return steps > 0 ? (length + 1) / 2 : length;
        return steps % 2 == 1 ? std::max(int(std::lround(length * std::numbers::sqrt2 / 2)), 1) : length;
    };
    const QSize all = larger.pixels.size(), size(shorter(all.width(), across), shorter(all.height(), down));
    // The factors follow the rounded sizes, not the ideal ones: in that example `across` ends as
    // 18/101.
    const Reduction made{shrunk(larger.pixels, size), larger.across * size.width() / all.width(),
                         larger.down * size.height() / all.height()};
    if (larger.pixels.sizeInBytes() > large) reductions[{across, down}] = made;
    return made;
}
