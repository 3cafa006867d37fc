#pragma once

#include <bit>
#include <cmath>

namespace filters {

#define FILTERS_INLINE [[gnu::always_inline]] inline

FILTERS_INLINE float least(float a, float b) {
    return a < b ? a : b;
}
FILTERS_INLINE float most(float a, float b) {
    return a > b ? a : b;
}

// Logarithm to the base 2 and power of 2, within three millionths of the right value and without a call or a branch, so
// that loops over them become vector instructions.
FILTERS_INLINE float logarithm(float x) {
    // x = 2^whole * part, with the part around 1.
    const int bits = std::bit_cast<int>(x);
    const int whole = (bits - 0x3f3504f3) >> 23;
    const float part = std::bit_cast<float>(bits - (whole << 23));
    const float s = (part - 1) / (part + 1), s2 = s * s;
    return float(whole) + s * (2.885390082f + s2 * (0.961796694f + s2 * (0.577078016f + s2 * 0.4121985831f)));
}
FILTERS_INLINE float twoToThe(float exponent) {
    exponent = least(most(exponent, -126.0f), 126.0f);
    const float whole = std::floor(exponent + 0.5f), x = exponent - whole;
    const float ofRest =
        1 + x * (0.69314718f +
                 x * (0.24022651f + x * (0.05550411f + x * (0.0096181291f + x * (0.0013333558f + x * 0.0001540353f)))));
    return ofRest * std::bit_cast<float>((int(whole) + 127) << 23);
}
// For x > 0.
FILTERS_INLINE float power(float x, float exponent) {
    return twoToThe(logarithm(x) * exponent);
}

// For any angle, within two thousandths.
FILTERS_INLINE float cosineOf(float angle) {
    const float turns = angle * 0.159154943f;
    // A parabola for each half of the wave, pulled into shape.
    const float x = std::fabs(turns - std::floor(turns + 0.5f)) * 4 - 1;
    const float wave = -x * (2 - std::fabs(x));
    return wave * (0.775f + 0.225f * std::fabs(wave));
}

// Between light and the numbers that bitmaps store for it. Both go on evenly below 0 and above 1, since filters leave
// such values to the next one.
FILTERS_INLINE float encoded(float light) {
    const float size = std::fabs(light);
    const float value = size <= 0.0031308f ? size * 12.92f : 1.055f * power(size, 1 / 2.4f) - 0.055f;
    return std::copysign(value, light);
}
FILTERS_INLINE float decoded(float value) {
    const float size = std::fabs(value);
    const float light = size <= 0.04045f ? size / 12.92f : power((size + 0.055f) / 1.055f, 2.4f);
    return std::copysign(light, value);
}

} // namespace filters
