#pragma once

#include "platform/filters/Curve.h"
#include "platform/filters/Pixels.h"

namespace filters {

struct Color {
    float red, green, blue, alpha;
};

FILTERS_INLINE float luminance(const Color& c) {
    return 0.2126f * c.red + 0.7152f * c.green + 0.0722f * c.blue;
}
FILTERS_INLINE float mixed(float from, float to, float part) {
    return from + (to - from) * part;
}
FILTERS_INLINE Color mixed(const Color& from, const Color& to, float part) {
    return {mixed(from.red, to.red, part), mixed(from.green, to.green, part), mixed(from.blue, to.blue, part),
            mixed(from.alpha, to.alpha, part)};
}
FILTERS_INLINE float held(float value, float low, float high) {
    return least(most(value, low), high);
}
// From 0 to 1 between the two edges, level at both ends.
FILTERS_INLINE float smoothStep(float from, float to, float value) {
    const float t = held((value - from) / (to - from), 0, 1);
    return t * t * (3 - 2 * t);
}

// The square root of light comes close to how bright it looks, and costs far less than the curve of bitmaps.
FILTERS_INLINE float root(float light) {
    return std::copysign(std::sqrt(std::fabs(light)), light);
}
FILTERS_INLINE float square(float value) {
    return value * std::fabs(value);
}
FILTERS_INLINE Color seen(const Color& light) {
    return {root(light.red), root(light.green), root(light.blue), light.alpha};
}
FILTERS_INLINE Color lightOf(const Color& seen) {
    return {square(seen.red), square(seen.green), square(seen.blue), seen.alpha};
}

// The lambdas given to the functions below are compiled into the loops, once for the wide registers and once for
// computers without them. They must be free of branches that the compiler cannot turn into a choice.
namespace loops {

struct Planes {
    explicit Planes(const Pixels& pixels, std::size_t offset = 0)
        : red(pixels.plane(0) + offset)
        , green(pixels.plane(1) + offset)
        , blue(pixels.plane(2) + offset)
        , alpha(pixels.plane(3) + offset) {}
    FILTERS_INLINE Color operator[](std::size_t i) const { return {red[i], green[i], blue[i], alpha[i]}; }
    const float *red, *green, *blue, *alpha;
};

template <class Work, class... Others>
FILTERS_INLINE void run(float* __restrict red, float* __restrict green, float* __restrict blue, float* __restrict alpha,
                        std::size_t count, Work work, const Others... others) {
    for (std::size_t i = 0; i < count; ++i) {
        Color color{red[i], green[i], blue[i], alpha[i]};
        [[clang::always_inline]] color = work(i, color, others[i]...);
        red[i] = color.red;
        green[i] = color.green;
        blue[i] = color.blue;
        alpha[i] = color.alpha;
    }
}

template <class... Arguments>
[[gnu::target("avx2,fma")]] void wide(Arguments... arguments) {
    run(arguments...);
}
template <class... Arguments>
void narrow(Arguments... arguments) {
    run(arguments...);
}

template <class Work, class... Others>
void start(Pixels& pixels, std::size_t offset, std::size_t count, Work work, const Others... others) {
    float *red = pixels.plane(0) + offset, *green = pixels.plane(1) + offset, *blue = pixels.plane(2) + offset,
          *alpha = pixels.plane(3) + offset;
    static const bool isWide = __builtin_cpu_supports("avx2") && __builtin_cpu_supports("fma");
    isWide ? wide(red, green, blue, alpha, count, work, others...)
           : narrow(red, green, blue, alpha, count, work, others...);
}

} // namespace loops

// Every pixel becomes work(pixel, the same pixel of the others…). All cover the same area.
template <class Work, class... Others>
void eachPixel(Pixels& pixels, Work work, const Others&... others) {
    loops::start(
        pixels, 0, pixels.count(),
        [work](std::size_t, auto... colors)
            __attribute__((always_inline)) { [[clang::always_inline]] return work(colors...); },
        loops::Planes(others)...);
}

// The same, with the middle of the pixel before the colours: work(x, y, pixel, …).
template <class Work, class... Others>
void eachPlace(Pixels& pixels, Work work, const Others&... others) {
    const Area& area = pixels.area();
    const auto width = std::size_t(area.width());
    for (int row = 0; row < area.height(); ++row) {
        const float left = float(area.left) + 0.5f, y = float(area.top + row) + 0.5f;
        loops::start(
            pixels, std::size_t(row) * width, width,
            [=](std::size_t i, auto... colors) __attribute__((always_inline)) {
                [[clang::always_inline]] return work(left + float(int(i)), y, colors...);
            },
            loops::Planes(others, std::size_t(row) * width)...);
    }
}

} // namespace filters
