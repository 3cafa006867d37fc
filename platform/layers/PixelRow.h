#pragma once

#include "platform/graphics/Bitmap.h"

// Whole rows at a time, each pixel by a factor of 0…255.
void multiply(Pixel* pixels, const std::uint8_t* factors, int count);
void multiply(Pixel* pixels, int factor, int count);
// By the alpha of the other row.
void multiplyByAlpha(Pixel* pixels, const Pixel* others, int count);
