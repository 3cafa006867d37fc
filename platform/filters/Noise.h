#pragma once

#include "platform/filters/Curve.h"

#include <cstdint>

namespace filters {

// Looks like chance and is always the same for a place.
FILTERS_INLINE std::uint32_t noise(int x, int y) {
    std::uint32_t bits = std::uint32_t(x) * 0x9e3779b1u ^ std::uint32_t(y) * 0x85ebca77u;
    bits = (bits ^ bits >> 15) * 0x2c1b3c6du;
    bits = (bits ^ bits >> 12) * 0x297a2d39u;
    return bits ^ bits >> 15;
}

// One of its four bytes, as a number in 0…1.
FILTERS_INLINE float share(std::uint32_t noise, int byte) {
    return float(int(noise >> (8 * byte) & 255)) * (1 / 255.0f);
}

} // namespace filters
