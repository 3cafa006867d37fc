/*
 * Resamples pictures of 32 bits a pixel with a cubic filter in whole numbers, several channels at
 * once. Taps works out in advance which weights belong to a target coordinate, once across and
 * once down. ShrunkRows::read mixes the source lines for a target row into a single line, then
 * neighbours in that line into pixels; readSharp does both steps for single places in a picture.
 * Numbers are 64 times the byte after the first step and 32 times after the second, until reduce
 * and limit bring them back. shrunk repeats ShrunkRows until a small size is reached.
 */
#include "platform/graphics/ShrunkRows.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <type_traits>

namespace {

constexpr int mostTaps = 8;
// Places between two pixels that are told apart.
constexpr int placeBits = 5, fraction = 32;

using Bytes = std::uint8_t __attribute__((vector_size(8)));
using Channels = std::int16_t __attribute__((vector_size(16)));
using Products = std::int32_t __attribute__((vector_size(32)));
using ManyBytes = std::uint8_t __attribute__((vector_size(16)));
using ManyChannels = std::int16_t __attribute__((vector_size(32)));
using ManyProducts = std::int32_t __attribute__((vector_size(64)));

// The upper halves of products, for which compilers know an instruction.
template <class Numbers, class Wide>
[[gnu::always_inline]] inline void multiply(Numbers& numbers, const Numbers& others) {
    numbers = __builtin_convertvector(
        __builtin_convertvector(numbers, Wide) * __builtin_convertvector(others, Wide) >> 16, Numbers);
}

// A cubic with one dip on each side: nearly as sharp as Lanczos, and no edge gets a second shadow.
double kernel(double x) {
    // The curve is 1 at 0 and 0 at the other whole numbers, so a picture that is neither moved nor
    // scaled keeps its pixels. Halfway between two pixels the shares are -0.0875, 0.5875, 0.5875
    // and -0.0875, together 1.
    constexpr double dip = -0.7;
    x = std::abs(x);
    if (x < 1) return ((dip + 2) * x - (dip + 3)) * x * x + 1;
    return x < 2 ? ((dip * x - 5 * dip) * x + 8 * dip) * x - 4 * dip : 0;
}

// Lines become one, whose numbers are 64 times as large. Up to three pixels more are written.
template <int count>
[[gnu::always_inline]] inline void mixLines(std::int16_t* result, const std::uint8_t* const* lines,
                                            const std::int16_t* weights, int length) {
    const auto mix = [=](int x, std::size_t size) __attribute__((always_inline)) {
        // Each product is rounded down.
        ManyChannels sum = ManyChannels{} + std::int16_t(count / 2);
        for (int i = 0; i < count; ++i) {
            ManyBytes bytes{};
            // Only the bytes that are left are read, while the store below is a whole vector: with
            // one pixel left, three more get written.
            std::memcpy(&bytes, lines[i] + x, size);
            // Weights count 32768 as one. A byte of 200 becomes 25600, and times 16384, a half, it
            // gives 6400 after the shift by 16, which is 100 * 64.
            ManyChannels numbers = __builtin_convertvector(bytes, ManyChannels) << 7;
            multiply<ManyChannels, ManyProducts>(numbers, ManyChannels{} + weights[i]);
            sum += numbers;
        }
        std::memcpy(result + x, &sum, sizeof sum);
    };
    constexpr int atOnce = sizeof(ManyBytes);
    int x = 0;
    for (; x + atOnce <= length; x += atOnce)
        mix(x, atOnce);
    if (x < length) mix(x, std::size_t(length - x));
}

// Built twice, and the fitting build is picked at run time. The helpers have to be inlined so that
// each build gets them in its own instructions.
[[gnu::target_clones("avx2", "default")]]
void mixLines(int count, std::int16_t* result, const std::uint8_t* const* lines, const std::int16_t* weights,
              int length) {
    if (count == 4) return mixLines<4>(result, lines, weights, length);
    if (count == 6) return mixLines<6>(result, lines, weights, length);
    mixLines<8>(result, lines, weights, length);
}

// Sums whose numbers are 32 times as large. Beside edges they leave their range.
template <class Numbers>
[[gnu::always_inline]] inline void reduce(Numbers& sum, int taps) {
    const Numbers none{};
    // 16 rounds to the nearest, and taps / 2 makes up for the products, which lose about a half
    // each. 255 arrives as about 8160: (8160 + 16 + 2) >> 5 = 255.
    sum = (sum + std::int16_t(16 + taps / 2)) >> 5;
    sum = sum < none ? none : sum;
}

// No colour is stronger than what it covers.
template <class Numbers>
[[gnu::always_inline]] inline void limit(Numbers& sum, const Numbers& alpha) {
    const Numbers none{}, full = none + std::int16_t(255);
    sum = sum > alpha ? alpha : sum;
    // What covers more than everything gives its colours back in the same measure, or edges would get a bright rim.
    Numbers excess = alpha > full ? alpha - full : none;
    // The square brings this close to a division by alpha / 255. With alpha 275 the excess 20
    // becomes 19, and a colour of 275 loses (275 * 19 + 128) >> 8 = 20, which leaves 255.
    excess -= excess * excess >> 8;
    sum -= (sum * excess + std::int16_t(128)) >> 8;
    sum = sum > full ? full : sum;
}

// Two parts of a pixel's colour add up to it.
[[gnu::always_inline]] inline Pixel pixelOf(Channels& sum, int taps, bool isSolid) {
    sum += __builtin_shufflevector(sum, sum, 4, 5, 6, 7, 0, 1, 2, 3);
    reduce(sum, taps);
    // limit gets a copy of the alpha, because it changes that channel of the sum while it works.
    // For a solid picture 255 stands in, as its fourth byte need not hold that.
    limit(sum, isSolid ? Channels{} + std::int16_t(255) : __builtin_shufflevector(sum, sum, 3, 3, 3, 3, 3, 3, 3, 3));
    const Bytes bytes = __builtin_convertvector(sum, Bytes);
    Pixel pixel;
    std::memcpy(&pixel, &bytes, sizeof pixel);
    return isSolid ? pixel | 0xff000000 : pixel;
}

// Neighbours in a mixed line become a pixel.
template <int count>
[[gnu::always_inline]] inline Pixel mixed(const std::int16_t* pixels, const std::int16_t* weights, bool isSolid) {
    Channels sum{};
    // Two pixels a round. The weights line up because each is stored four times, once for each
    // channel.
    for (int i = 0; i < count * 4; i += 8) {
        Channels numbers, shares;
        std::memcpy(&numbers, pixels + i, sizeof numbers);
        std::memcpy(&shares, weights + i, sizeof shares);
        multiply<Channels, Products>(numbers, shares);
        sum += numbers;
    }
    return pixelOf(sum, count, isSolid);
}

// The same for pixels that follow each other in the line, too: four at a time, as far as that goes. Says how many.
[[gnu::target_clones("avx2", "default")]]
int mixNeighbours(const std::int16_t* pixels, const std::int16_t* weights, bool isSolid, int length, Pixel* row) {
    constexpr int count = 4, atOnce = 4;
    const ManyChannels full = ManyChannels{} + std::int16_t(255);
    int x = 0;
    for (; x + atOnce <= length; x += atOnce) {
        ManyChannels sum{};
        for (int i = 0; i < count; ++i) {
            ManyChannels numbers;
            std::memcpy(&numbers, pixels + (x + i) * 4, sizeof numbers);
            multiply<ManyChannels, ManyProducts>(numbers, ManyChannels{} + weights[i * 4]);
            sum += numbers;
        }
        reduce(sum, count);
        limit(sum, isSolid ? full
                           : __builtin_shufflevector(sum, sum, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11, 11, 15, 15, 15, 15));
        const ManyBytes bytes = __builtin_convertvector(sum, ManyBytes);
        std::memcpy(row + x, &bytes, sizeof bytes);
        if (!isSolid) continue;
        for (int i = 0; i < atOnce; ++i)
            row[x + i] |= 0xff000000;
    }
    return x;
}

// The bounds leave room in 64 bits: a start of 2^28 pixels becomes 2^60, and a step of 2^12 times
// a coordinate of 2^18 adds 2^62.
std::int64_t fixed(double value, double most) {
    return std::int64_t(std::clamp(value, -most, most) * 0x1p32);
}

// Only the weights are used, and they depend on the step alone: 1 gives four taps without
// stretching.
const ShrunkRows::Taps& tapsOfFour() {
    static const ShrunkRows::Taps taps({0, 1, 0, 0});
    return taps;
}

} // namespace

// A Way counts from the edge of the picture, the tables from the middle of its first pixel, hence
// the half. Half a place more turns the cutting in `at` into rounding.
ShrunkRows::Taps::Taps(const Way& way)
    : start(fixed(way.start - 0.5 + std::ldexp(0.5, -placeBits), 0x1p28))
    , step(fixed(way.step, 0x1p12))
    , first(way.first)
    , last(way.last) {
    const double stretch = std::max(std::abs(way.step), 1.0);
    // A step of 1 gives 4 taps, 1.5 gives 6 and 2 gives 8. The 0.2 saves two taps where they would
    // hardly weigh anything.
    count = std::clamp(int(std::ceil(2 * stretch - 0.2)) * 2, 4, mostTaps);
    for (int place = 0; place < 1 << placeBits; ++place) {
        std::array<double, mostTaps> shares{};
        double sum = 0;
        for (int i = 0; i < count; ++i)
            sum += shares[std::size_t(i)] = kernel((i + 1 - count / 2 - std::ldexp(place, -placeBits)) / stretch);
        std::array<int, mostTaps> whole{};
        int rest = 1 << 15;
        for (std::size_t i = 0; i < std::size_t(count); ++i)
            rest -= whole[i] = int(std::lround(shares[i] / sum * (1 << 15)));
        // Even colours stay as they are.
        *std::max_element(whole.begin(), whole.end()) += rest;
        // A weight of 32768 does not fit into 16 bits and becomes 32767.
        for (int i = 0; i < count; ++i)
            weights.insert(weights.end(), 4, std::int16_t(std::min(whole[std::size_t(i)], INT16_MAX)));
    }
}

// With four taps, place 2.5 picks table 16 and pixels 1 to 4. The clamp keeps at least one tap on
// the picture; further out all of them see the same edge pixel, so stopping there changes nothing.
ShrunkRows::Taps::Place ShrunkRows::Taps::at(int pixel) const {
    const std::int64_t place = start + step * pixel;
    const auto part = std::size_t(place >> (fraction - placeBits) & ((1 << placeBits) - 1));
    const std::int64_t begin = (place >> fraction) + 1 - count / 2;
    return {int(std::clamp<std::int64_t>(begin, first + 1 - count, last)),
            weights.data() + part * std::size_t(count) * 4};
}

ShrunkRows::ShrunkRows(const QImage& picture, const Way& across, const Way& down)
    : picture(picture)
    , across(across)
    , down(down) {}

void ShrunkRows::read(int y, int begin, int end, Pixel* row) const {
    if (begin >= end) return;
    // The pixels of the picture that are looked at, and those of them that there are.
    const auto [left, right] = std::minmax({across.at(begin).first, across.at(end - 1).first});
    // Either end may be the left one, as a mirrored picture has a negative step. `at` keeps a tap
    // on the picture, so `first` does not pass `last`.
    const int limit = right + across.count, first = std::max(left, across.first),
              last = std::min(limit - 1, across.last);

    const Taps::Place place = down.at(y);
    std::array<const std::uint8_t*, mostTaps> lines{};
    std::array<std::int16_t, mostTaps> weights{};
    for (int i = 0; i < down.count; ++i) {
        lines[std::size_t(i)] = picture.constScanLine(std::clamp(place.first + i, down.first, down.last)) + first * 4;
        weights[std::size_t(i)] = place.weights[i * 4];
    }
    // Three pixels more make room for what mixLines writes beyond the end.
    std::vector<std::array<std::int16_t, 4>> mixedLine(std::size_t(limit - left + 3));
    const auto mixedAt = [&](int column) { return mixedLine.data() + (column - left); };
    mixLines(down.count, mixedAt(first)->data(), lines.data(), weights.data(), (last + 1 - first) * 4);
    std::fill(mixedAt(left), mixedAt(first), *mixedAt(first));
    // Has to follow mixLines, which may have written past `last`.
    std::fill(mixedAt(last + 1), mixedAt(limit), *mixedAt(last));

    const bool isSolid = !picture.hasAlphaChannel();
    int x = begin;
    const auto gather = [&]<int count>(std::integral_constant<int, count>, std::int64_t until) {
        for (; x < until; ++x) {
            const Taps::Place taps = across.at(x);
            row[x - begin] = mixed<count>(mixedAt(taps.first)->data(), taps.weights, isSolid);
        }
    };
    if (across.count == 6) return gather(std::integral_constant<int, 6>(), end);
    if (across.count == 8) return gather(std::integral_constant<int, 8>(), end);
    constexpr std::integral_constant<int, 4> four;
    // Unlike `at` this is not clamped, so it tells where the clamp would hold taps in place
    // instead of letting them move on.
    const auto firstOf = [&](int pixel) { return ((across.start + across.step * pixel) >> fraction) + 1 - four / 2; };
    int inner = begin, innerEnd = end;
    while (inner < end && firstOf(inner) < across.first + 1 - four)
        ++inner;
    while (innerEnd > inner && firstOf(innerEnd - 1) > across.last)
        --innerEnd;
    gather(four, inner);
    if (const int length = innerEnd - inner; length > 0) {
        // Places advance evenly, so if the first and the last fit together, those between do too.
        const Taps::Place from = across.at(inner), to = across.at(innerEnd - 1);
        // The picture is only moved, as stickers are that cross a page: neighbours stay neighbours.
        if (to.first - from.first == length - 1 && to.weights == from.weights)
            x += mixNeighbours(mixedAt(from.first)->data(), from.weights, isSolid, length, row + (x - begin));
    }
    // Takes what is left: the right edge, up to three pixels that mixNeighbours did not fill, or
    // all when the picture is scaled.
    gather(four, end);
}

// A whole number in a place means the middle of a pixel here, so places must come with the half
// already taken off, unlike the start of a Way.
[[gnu::target_clones("avx2", "default")]]
void readSharp(const QImage& picture, const QRect& part, const std::vector<PicturePlace>& places, Pixel* colors) {
    constexpr int count = 4;
    const std::int16_t* const weights = tapsOfFour().weights.data();
    const auto weightsAt = [=](std::int64_t place) {
        constexpr int shift = PicturePlace::fraction - placeBits;
        return weights + (place >> shift & ((1 << placeBits) - 1)) * count * 4;
    };
    const uchar* const bits = picture.constBits();
    const std::int64_t stride = picture.bytesPerLine();
    const bool isSolid = !picture.hasAlphaChannel();
    // Taps reach one pixel back and two on: of columns 0 to 9, those from 1 to 7 can be read in
    // place.
    const QRect inner = part.adjusted(1, 1, -2, -2);
    for (const PicturePlace& place : places) {
        const std::int64_t column = place.x >> PicturePlace::fraction, line = place.y >> PicturePlace::fraction;
        std::array<Pixel, count * count> near;
        std::array<const std::uint8_t*, count> lines;
        const bool isInner =
            column >= inner.left() && column <= inner.right() && line >= inner.top() && line <= inner.bottom();
        for (std::int64_t i = 0; i < count; ++i) {
            if (isInner) {
                lines[std::size_t(i)] = bits + (line - 1 + i) * stride + (column - 1) * 4;
                continue;
            }
            // Beyond the last pixels their colours go on.
            const auto* pixels = reinterpret_cast<const Pixel*>(
                bits + std::clamp<std::int64_t>(line - 1 + i, part.top(), part.bottom()) * stride);
            for (std::int64_t j = 0; j < count; ++j)
                near[std::size_t(i * count + j)] =
                    pixels[std::clamp<std::int64_t>(column - 1 + j, part.left(), part.right())];
            lines[std::size_t(i)] = reinterpret_cast<const std::uint8_t*>(near.data() + i * count);
        }
        const std::int16_t* down = weightsAt(place.y);
        ManyChannels sum = ManyChannels{} + std::int16_t(count / 2), across;
        for (std::size_t i = 0; i < count; ++i) {
            ManyBytes bytes;
            std::memcpy(&bytes, lines[i], sizeof bytes);
            ManyChannels numbers = __builtin_convertvector(bytes, ManyChannels) << 7;
            multiply<ManyChannels, ManyProducts>(numbers, ManyChannels{} + down[i * 4]);
            sum += numbers;
        }
        // One load holds the weights of all four columns, each repeated for its four channels.
        std::memcpy(&across, weightsAt(place.x), sizeof across);
        multiply<ManyChannels, ManyProducts>(sum, across);
        // Adds columns 0 and 2, and 1 and 3; pixelOf adds the two sums.
        Channels both = __builtin_shufflevector(sum, sum, 0, 1, 2, 3, 4, 5, 6, 7) +
                        __builtin_shufflevector(sum, sum, 8, 9, 10, 11, 12, 13, 14, 15);
        *colors++ = pixelOf(both, count, isSolid);
    }
}

QImage shrunk(const QImage& image, QSize size) {
    // ShrunkRows reads four bytes a pixel, so gray pictures go to Qt.
    if (image.format() == QImage::Format_Grayscale8)
        return image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QImage now = image;
    // A round at most halves a side, which keeps the step within the 2 that eight taps cover: 1000
    // to 300 goes by way of 500.
    while (now.size() != size) {
        const auto next = [](int length, int wanted) { return std::max((length + 1) / 2, wanted); };
        QImage smaller(next(now.width(), size.width()), next(now.height(), size.height()), now.format());
        const auto way = [](int length, int wanted) {
            const double step = double(length) / wanted;
            return ShrunkRows::Way{step / 2, step, 0, length - 1};
        };
        const ShrunkRows rows(now, way(now.width(), smaller.width()), way(now.height(), smaller.height()));
        for (int y = 0; y < smaller.height(); ++y)
            rows.read(y, 0, smaller.width(), reinterpret_cast<Pixel*>(smaller.scanLine(y)));
        now = std::move(smaller);
    }
    return now;
}
