#include "platform/graphics/PictureSource.h"

#include "platform/graphics/CGImage.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

namespace {

using Bytes = std::uint8_t __attribute__((vector_size(8)));
using Channels = std::uint16_t __attribute__((vector_size(16)));

// Two neighbouring pixels.
[[gnu::always_inline]] inline Channels load(const Pixel* pixels) {
    Bytes bytes;
    std::memcpy(&bytes, pixels, sizeof bytes);
    return __builtin_convertvector(bytes, Channels);
}

// Between two pairs, one above the other; `down` is in parts of 256. Rounded, so that even colours stay as they are.
[[gnu::always_inline]] inline Channels mixedDown(Channels upper, Channels lower, std::uint16_t down) {
    return (upper * std::uint16_t(256 - down) + lower * down + std::uint16_t(128)) >> 8;
}

// Between the two pixels of a pair.
[[gnu::always_inline]] inline Pixel mixedAcross(Channels pair, std::uint16_t right) {
    const auto left = std::uint16_t(256 - right);
    const Channels parts = pair * Channels{left, left, left, left, right, right, right, right};
    const Channels others = __builtin_shufflevector(parts, parts, 4, 5, 6, 7, 0, 1, 2, 3);
    const Bytes bytes = __builtin_convertvector((parts + others + std::uint16_t(128)) >> 8, Bytes);
    Pixel pixel;
    std::memcpy(&pixel, &bytes, sizeof pixel);
    return pixel;
}

// The same as `mixedDown`, for a part of two lines.
[[gnu::target_clones("avx2", "default")]]
void mixLines(std::uint8_t* result, const std::uint8_t* upper, const std::uint8_t* lower, std::uint16_t down,
              int count) {
    const auto up = std::uint16_t(256 - down);
    for (int i = 0; i < count; ++i)
        result[i] = std::uint8_t(std::uint16_t(upper[i] * up + lower[i] * down + 128) >> 8);
}

// Where the middle of a pixel of the target falls.
struct Place : PicturePlace {
    std::int64_t column() const { return x >> fraction; }
    std::int64_t line() const { return y >> fraction; }
    std::uint16_t right() const { return x >> (fraction - 8) & 255; }
    std::uint16_t down() const { return y >> (fraction - 8) & 255; }
};

std::int64_t fixed(double value) {
    // Pixels beside the shape may fall anywhere.
    return std::int64_t(std::min(std::max(value * 0x1p32, -0x1p52), 0x1p52));
}

// The numbers x for which low <= start + step * x < high.
struct Range {
    std::int64_t begin, end;

    void narrow(std::int64_t start, std::int64_t step, std::int64_t low, std::int64_t high) {
        if (step < 0) return narrow(-start, -step, -high + 1, -low + 1);
        if (step == 0) {
            if (start < low || start >= high) end = begin;
            return;
        }
        const auto first = [&](std::int64_t limit) {
            const std::int64_t way = limit - start;
            return way / step + (way % step > 0);
        };
        begin = std::clamp(first(low), begin, end);
        end = std::clamp(first(high), begin, end);
    }
};

// Pixels of the picture for one of the target. Larger still, each edge would show its dip.
constexpr double leastForSharp = 0.5;

// How far an axis of the picture is reduced before it is shown.
int steps(double shrinking, int length, bool isUpright) {
    if (!(shrinking > 1)) return 0;
    // Rows of upright pictures are made from up to twice as many pixels, or a little more. For others a quarter of
    // shrinking may be left, since that looks sharper than stretching.
    const int wanted =
        isUpright ? 2 * int(std::ceil(std::log2(shrinking) - 1.05)) : int(2 * std::log2(shrinking) + 0.35);
    return std::clamp(wanted, 0, int(2 * std::log2(length)));
}

} // namespace

bool PictureSource::isCopy(const QTransform& t) {
    constexpr double tiny = 1.0 / 512;
    const auto isWhole = [](double value) { return std::abs(value - std::round(value)) < tiny; };
    return t.isAffine() && std::abs(t.m11() - 1) < 1e-6 && std::abs(t.m22() - 1) < 1e-6 && std::abs(t.m12()) < 1e-6 &&
           std::abs(t.m21()) < 1e-6 && isWhole(t.dx()) && isWhole(t.dy());
}

PictureSource::PictureSource(const CGImage& image, const QTransform& toPicture, const QRect& part, QPointF middle)
    : isCopied(isCopy(toPicture))
    , toPixels(toPicture) {
    int across = 0, down = 0;
    bool isUpright = false;
    if (!isCopied) {
        const QTransform& t = toPicture;
        const double w = middle.x() * t.m13() + middle.y() * t.m23() + t.m33();
        const double u = (middle.x() * t.m11() + middle.y() * t.m21() + t.m31()) / w;
        const double v = (middle.x() * t.m12() + middle.y() * t.m22() + t.m32()) / w;
        const double perColumn = std::hypot((t.m11() - u * t.m13()) / w, (t.m21() - u * t.m23()) / w);
        const double perLine = std::hypot((t.m12() - v * t.m13()) / w, (t.m22() - v * t.m23()) / w);
        isSharp = perColumn > leastForSharp && perLine > leastForSharp;
        isUpright = isSharp && t.isAffine() && fixed(t.m12()) == 0 && fixed(t.m21()) == 0;
        across = steps(perColumn, image.width(), isUpright);
        down = steps(perLine, image.height(), isUpright);
    }
    const CGImage::Reduction reduction = image.reduced(across, down);
    pixels = reduction.pixels;
    if (!isCopied) toPixels *= QTransform::fromScale(reduction.across, reduction.down);
    const auto inside = [](double place, int count) { return std::clamp(int(place), 0, count - 1); };
    left = inside(part.left() * reduction.across, pixels.width());
    top = inside(part.top() * reduction.down, pixels.height());
    right = inside((part.right() + 0.5) * reduction.across, pixels.width());
    bottom = inside((part.bottom() + 0.5) * reduction.down, pixels.height());
    if (isUpright) {
        const QTransform& t = toPixels;
        rows.emplace(pixels, ShrunkRows::Way{t.m11() / 2 + t.dx(), t.m11(), left, right},
                     ShrunkRows::Way{t.m22() / 2 + t.dy(), t.m22(), top, bottom});
    }
}

void PictureSource::read(int y, int begin, int end, Pixel* row) const {
    const QTransform& t = toPixels;
    if (isCopied) return copy(y + int(std::lround(t.dy())), int(std::lround(t.dx())), begin, end, row);
    if (rows) return rows->read(y, begin, end, row);

    // Places are worked out from the column, not from the one before, so that a part of a row holds the same pixels as
    // the whole.
    const double u = (y + 0.5) * t.m21() + t.m31(), v = (y + 0.5) * t.m22() + t.m32(),
                 w = (y + 0.5) * t.m23() + t.m33();
    const std::int64_t perX = fixed(t.m11()), perY = fixed(t.m12());
    const std::int64_t startX = fixed(t.m11() * 0.5 + u - 0.5), startY = fixed(t.m12() * 0.5 + v - 0.5);
    const auto placeAt = [&](std::int64_t x) -> Place {
        if (t.isAffine()) return {startX + perX * x, startY + perY * x};
        const double column = double(x) + 0.5, scale = 1 / (column * t.m13() + w);
        return {fixed((column * t.m11() + u) * scale - 0.5), fixed((column * t.m12() + v) * scale - 0.5)};
    };
    if (isSharp) {
        std::vector<PicturePlace> places;
        places.reserve(std::size_t(end - begin));
        for (int x = begin; x < end; ++x)
            places.push_back(placeAt(x));
        return readSharp(pixels, {QPoint(left, top), QPoint(right, bottom)}, places, row);
    }

    const auto* first = reinterpret_cast<const Pixel*>(pixels.constBits());
    const std::int64_t stride = pixels.bytesPerLine() / std::int64_t(sizeof(Pixel));
    const auto pixelWithin = [&](Place place) {
        const Pixel* corner = first + place.line() * stride + place.column();
        return mixedAcross(mixedDown(load(corner), load(corner + stride), place.down()), place.right());
    };
    if (!t.isAffine()) {
        for (int x = begin; x < end; ++x) {
            const Place place = placeAt(x);
            const std::int64_t column = place.column(), line = place.line();
            const bool isWithin = column >= left && column < right && line >= top && line < bottom;
            *row++ = isWithin ? pixelWithin(place) : pixelNear(place.x, place.y);
        }
        return;
    }
    Range inside{begin, end};
    inside.narrow(startX, perX, std::int64_t(left) << Place::fraction, std::int64_t(right) << Place::fraction);
    inside.narrow(startY, perY, std::int64_t(top) << Place::fraction, std::int64_t(bottom) << Place::fraction);

    std::int64_t x = begin;
    for (; x < inside.begin; ++x)
        *row++ = pixelNear(startX + perX * x, startY + perY * x);
    if (perY == 0 && perX > 0 && inside.begin < inside.end) {
        // An upright picture: the two lines are mixed once for the whole row.
        const Place start{startX + perX * x, startY}, end{startX + perX * (inside.end - 1), startY};
        const std::int64_t begun = start.column();
        std::vector<Pixel> line(std::size_t(end.column() - begun + 2));
        const Pixel* upper = first + start.line() * stride + begun;
        mixLines(reinterpret_cast<std::uint8_t*>(line.data()), reinterpret_cast<const std::uint8_t*>(upper),
                 reinterpret_cast<const std::uint8_t*>(upper + stride), start.down(), int(line.size() * sizeof(Pixel)));
        for (; x < inside.end; ++x) {
            const Place place{startX + perX * x, startY};
            *row++ = mixedAcross(load(line.data() + (place.column() - begun)), place.right());
        }
    }
    for (; x < inside.end; ++x)
        *row++ = pixelWithin({startX + perX * x, startY + perY * x});
    for (; x < end; ++x)
        *row++ = pixelNear(startX + perX * x, startY + perY * x);
}

// Beyond the last pixels their colours go on.
Pixel PictureSource::pixelNear(std::int64_t x, std::int64_t y) const {
    const Place place{x, y};
    const auto at = [&](std::int64_t column, std::int64_t line) {
        return reinterpret_cast<const Pixel*>(pixels.constScanLine(
            int(std::clamp<std::int64_t>(line, top, bottom))))[std::clamp<std::int64_t>(column, left, right)];
    };
    const std::int64_t column = place.column(), line = place.line();
    const Pixel upper[]{at(column, line), at(column + 1, line)},
        lower[]{at(column, line + 1), at(column + 1, line + 1)};
    return mixedAcross(mixedDown(load(upper), load(lower), place.down()), place.right());
}

void PictureSource::copy(int line, int shift, int begin, int end, Pixel* row) const {
    const auto* source = reinterpret_cast<const Pixel*>(pixels.constScanLine(std::clamp(line, top, bottom)));
    const int first = std::clamp(left - shift, begin, end), last = std::clamp(right + 1 - shift, first, end);
    std::fill(row, row + (first - begin), source[left]);
    std::memcpy(row + (first - begin), source + first + shift, std::size_t(last - first) * sizeof(Pixel));
    std::fill(row + (last - begin), row + (end - begin), source[right]);
}
