#include "platform/layers/PixelRow.h"

namespace {

// Two channels at once: each product has sixteen bits to itself. Exactly rounded.
[[gnu::always_inline]] inline Pixel scaled(Pixel pixel, Pixel factor) {
    Pixel even = (pixel & 0x00ff00ff) * factor + 0x00800080;
    even = (even + (even >> 8 & 0x00ff00ff)) >> 8 & 0x00ff00ff;
    Pixel odd = (pixel >> 8 & 0x00ff00ff) * factor + 0x00800080;
    odd = (odd + (odd >> 8 & 0x00ff00ff)) & 0xff00ff00;
    return even | odd;
}

} // namespace

[[gnu::target_clones("avx2", "default")]]
void multiply(Pixel* pixels, const std::uint8_t* factors, int count) {
    for (int i = 0; i < count; ++i)
        pixels[i] = scaled(pixels[i], factors[i]);
}

[[gnu::target_clones("avx2", "default")]]
void multiply(Pixel* pixels, int factor, int count) {
    for (int i = 0; i < count; ++i)
        pixels[i] = scaled(pixels[i], Pixel(factor));
}

[[gnu::target_clones("avx2", "default")]]
void multiplyByAlpha(Pixel* pixels, const Pixel* others, int count) {
    for (int i = 0; i < count; ++i)
        pixels[i] = scaled(pixels[i], others[i] >> 24);
}
