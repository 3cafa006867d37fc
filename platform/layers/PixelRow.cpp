#include "platform/layers/PixelRow.h"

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
