#pragma once

#include <cstdint>

// Premultiplied 0xAARRGGBB.
using Pixel = std::uint32_t;

// Every channel times factor / 255, exactly rounded. Two channels at once: each product has sixteen bits to itself.
[[gnu::always_inline]] constexpr Pixel scaled(Pixel pixel, Pixel factor) {
    Pixel even = (pixel & 0x00ff00ff) * factor + 0x00800080;
    even = (even + (even >> 8 & 0x00ff00ff)) >> 8 & 0x00ff00ff;
    Pixel odd = (pixel >> 8 & 0x00ff00ff) * factor + 0x00800080;
    odd = (odd + (odd >> 8 & 0x00ff00ff)) & 0xff00ff00;
    return even | odd;
}
