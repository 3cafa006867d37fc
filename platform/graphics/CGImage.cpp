#include "platform/graphics/CGImage.h"

#include "platform/graphics/Geometry.h"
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

[[gnu::target_clones("avx2", "default")]]
void addScaled(float* sums, const std::uint8_t* bytes, float weight, int count) {
    for (int i = 0; i < count; ++i)
        sums[i] += float(bytes[i]) * weight;
}

// Each pixel is the average of what it covers. For a size that is not much smaller.
QImage averaged(const QImage& image, int width, int height) {
    // Calls `visit` with each pixel that one of the result covers, and its share.
    const auto eachCovered = [](int place, int count, int sourceCount, const auto& visit) {
        const double length = double(sourceCount) / count, begin = place * length, end = begin + length;
        for (int i = int(begin); i < sourceCount && i < end; ++i) {
            const double share = (std::min<double>(i + 1, end) - std::max<double>(i, begin)) / length;
            if (share > 0) visit(i, float(share));
        }
    };
    struct Part {
        int offset;
        float share;
    };
    std::vector<Part> parts;
    std::vector<std::size_t> ends;
    for (int x = 0; x < width; ++x) {
        eachCovered(x, width, image.width(), [&](int column, float share) { parts.push_back({4 * column, share}); });
        ends.push_back(parts.size());
    }
    QImage result(width, height, image.format());
    std::vector<float> sums(std::size_t(image.width()) * 4);
    for (int y = 0; y < height; ++y) {
        std::fill(sums.begin(), sums.end(), 0.0f);
        eachCovered(y, height, image.height(), [&](int line, float share) {
            addScaled(sums.data(), image.constScanLine(line), share, int(sums.size()));
        });
        uchar* pixel = result.scanLine(y);
        std::size_t part = 0;
        for (const std::size_t end : ends) {
            std::array<float, 4> color{0.5f, 0.5f, 0.5f, 0.5f};
            for (; part < end; ++part) {
                for (std::size_t i = 0; i < 4; ++i)
                    color[i] += sums[std::size_t(parts[part].offset) + i] * parts[part].share;
            }
            for (const float channel : color)
                *pixel++ = uchar(channel);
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

bool isBearable(double width, double height) {
    constexpr double longest = 65535, most = 1 << 27;
    return width >= 1 && height >= 1 && width <= longest && height <= longest && width * height <= most;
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

CGImage::Reduction CGImage::reduced(int stepsAcross, int stepsDown) const {
    if (stepsAcross == 0 && stepsDown == 0 && !isGray()) return {image};
    const std::lock_guard guard(lock);
    const auto make = [&](const auto& make, int across, int down) -> const Reduction& {
        Reduction& made = reductions[{across, down}];
        if (!made.pixels.isNull()) return made;
        if (across == 0 && down == 0) return made = {isGray() ? image.convertToFormat(QImage::Format_RGB32) : image};
        if (across % 2 == 1 || down % 2 == 1) {
            const Reduction& larger = make(make, across - across % 2, down - down % 2);
            const auto shorter = [](int length, bool isShorter) {
                return isShorter ? std::max(int(std::lround(length * std::numbers::sqrt2 / 2)), 1) : length;
            };
            const int width = shorter(larger.pixels.width(), across % 2),
                      height = shorter(larger.pixels.height(), down % 2);
            return made = {averaged(larger.pixels, width, height), larger.across * width / larger.pixels.width(),
                           larger.down * height / larger.pixels.height()};
        }
        const Reduction& larger = make(make, std::max(across - 2, 0), std::max(down - 2, 0));
        return made = {halved(larger.pixels, across > 0, down > 0), larger.across / (across > 0 ? 2 : 1),
                       larger.down / (down > 0 ? 2 : 1)};
    };
    return make(make, stepsAcross, stepsDown);
}
