#include "platform/layers/PixelSource.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

using Bytes = std::uint8_t __attribute__((vector_size(8)));
using Channels = std::uint16_t __attribute__((vector_size(16)));

// Two neighbouring pixels.
[[gnu::always_inline]] inline Channels load(const Pixel* pixels) {
    Bytes bytes;
    std::memcpy(&bytes, pixels, sizeof bytes);
    return __builtin_convertvector(bytes, Channels);
}

// Weights of 0…256, rounded after each step, so that even colours stay as they are.
[[gnu::always_inline]] inline Pixel mixed(Channels upper, Channels lower, unsigned right, unsigned down) {
    const auto x = std::uint16_t(right), y = std::uint16_t(down), rest = std::uint16_t(256 - right);
    const Channels column = (upper * std::uint16_t(256 - y) + lower * y + std::uint16_t(128)) >> 8;
    const Channels weights{rest, rest, rest, rest, x, x, x, x};
    const Channels parts = column * weights;
    const Channels others = __builtin_shufflevector(parts, parts, 4, 5, 6, 7, 0, 1, 2, 3);
    const Bytes bytes = __builtin_convertvector((parts + others + std::uint16_t(128)) >> 8, Bytes);
    Pixel pixel;
    std::memcpy(&pixel, &bytes, sizeof pixel);
    return pixel;
}

// A place in the picture: whole pixels, and 1 / 256 of one.
struct Place {
    std::int64_t x, y;
};

constexpr double unit = 65536;

// How often an axis of the picture is halved before it is shown: what is left of the shrinking is between 0.7 and 1.4.
int halvings(double perX, double perY, int length) {
    const double shrinking = std::hypot(perX, perY);
    if (!(shrinking > 1)) return 0;
    return std::clamp(int(std::lround(std::log2(shrinking))), 0, int(std::log2(length)));
}

} // namespace

bool PictureSource::isCopy(const QTransform& t) {
    constexpr double tiny = 1.0 / 512;
    const auto isWhole = [](double value) { return std::abs(value - std::round(value)) < tiny; };
    return t.isAffine() && std::abs(t.m11() - 1) < 1e-6 && std::abs(t.m22() - 1) < 1e-6 && std::abs(t.m12()) < 1e-6 &&
           std::abs(t.m21()) < 1e-6 && isWhole(t.dx()) && isWhole(t.dy());
}

PictureSource::PictureSource(const CGImage& image, const QTransform& toPicture, const QRect& part, QPointF middle)
    : toPixels(toPicture) {
    if (isCopy(toPicture)) {
        toPixels = QTransform::fromTranslate(std::round(toPicture.dx()), std::round(toPicture.dy()));
        pixels = image.reduced(0, 0);
    } else {
        const QTransform& t = toPicture;
        const double w = middle.x() * t.m13() + middle.y() * t.m23() + t.m33();
        const double u = (middle.x() * t.m11() + middle.y() * t.m21() + t.m31()) / w;
        const double v = (middle.x() * t.m12() + middle.y() * t.m22() + t.m32()) / w;
        const int across = halvings((t.m11() - u * t.m13()) / w, (t.m21() - u * t.m23()) / w, image.width());
        const int down = halvings((t.m12() - v * t.m13()) / w, (t.m22() - v * t.m23()) / w, image.height());
        pixels = image.reduced(across, down);
        toPixels *= QTransform::fromScale(std::ldexp(1, -across), std::ldexp(1, -down));
        left = part.left() >> across;
        top = part.top() >> down;
        right = std::min(part.right() >> across, pixels.width() - 1);
        bottom = std::min(part.bottom() >> down, pixels.height() - 1);
        return;
    }
    left = part.left();
    top = part.top();
    right = part.right();
    bottom = part.bottom();
}

template <class PlaceAt>
void PictureSource::readInterpolated(int begin, int end, Pixel* row, PlaceAt placeAt) const {
    const auto* first = reinterpret_cast<const Pixel*>(pixels.constBits());
    const qsizetype stride = pixels.bytesPerLine() / qsizetype(sizeof(Pixel));
    for (int x = begin; x < end; ++x) {
        const Place place = placeAt(x);
        const auto column = std::int64_t(place.x >> 16), line = std::int64_t(place.y >> 16);
        const unsigned right256 = unsigned(place.x >> 8 & 255), down256 = unsigned(place.y >> 8 & 255);
        const Pixel* upper = first + std::clamp<std::int64_t>(line, top, bottom) * stride;
        const Pixel* lower = first + std::clamp<std::int64_t>(line + 1, top, bottom) * stride;
        if (column >= left && column < right) [[likely]] {
            *row++ = mixed(load(upper + column), load(lower + column), right256, down256);
            continue;
        }
        // Beyond the last pixel its colour goes on.
        const std::int64_t edge = column < left ? left : right;
        const Pixel above[2]{upper[edge], upper[edge]}, below[2]{lower[edge], lower[edge]};
        *row++ = mixed(load(above), load(below), right256, down256);
    }
}

void PictureSource::read(int y, int begin, int end, Pixel* row) const {
    const QTransform& t = toPixels;
    if (t.type() <= QTransform::TxTranslate) {
        const int line = std::clamp(y + int(t.dy()), top, bottom), shift = int(t.dx());
        const auto* source = reinterpret_cast<const Pixel*>(pixels.constScanLine(line));
        const int first = std::clamp(left - shift, begin, end), last = std::clamp(right + 1 - shift, first, end);
        std::fill(row, row + (first - begin), source[left]);
        std::memcpy(row + (first - begin), source + first + shift, std::size_t(last - first) * sizeof(Pixel));
        std::fill(row + (last - begin), row + (end - begin), source[right]);
        return;
    }
    // The middle of the first pixel stands at (0.5, 0.5). Places are worked out from the column, not from the one
    // before, so that a part of a row holds the same pixels as the whole.
    if (t.isAffine()) {
        const auto fixed = [](double value) { return std::int64_t(std::llround(value * unit * 65536)); };
        const std::int64_t perX = fixed(t.m11()), perY = fixed(t.m12());
        const std::int64_t startX = fixed(t.m11() * 0.5 + t.m21() * (y + 0.5) + t.dx() - 0.5);
        const std::int64_t startY = fixed(t.m12() * 0.5 + t.m22() * (y + 0.5) + t.dy() - 0.5);
        return readInterpolated(begin, end, row,
                                [=](int x) { return Place{(startX + perX * x) >> 16, (startY + perY * x) >> 16}; });
    }
    readInterpolated(begin, end, row, [&](int x) {
        const double across = x + 0.5, down = y + 0.5;
        const double scale = unit / (across * t.m13() + down * t.m23() + t.m33());
        // Pixels beside the shape may lie anywhere.
        const auto place = [](double value) { return std::int64_t(std::clamp(value - unit / 2, -1e12, 1e12)); };
        return Place{place((across * t.m11() + down * t.m21() + t.m31()) * scale),
                     place((across * t.m12() + down * t.m22() + t.m32()) * scale)};
    });
}
