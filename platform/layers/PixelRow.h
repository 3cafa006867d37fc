#pragma once

#include "platform/graphics/Pixel.h"

// Each pixel of a row by a factor of 0…255.
void multiply(Pixel* pixels, int factor, int count);
// By the alpha of the other row.
void multiplyByAlpha(Pixel* pixels, const Pixel* others, int count);
