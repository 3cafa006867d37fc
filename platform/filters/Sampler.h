/*
 * Reads colours at fractional places of a block of pixels, counted from its top left corner, by
 * mixing the four nearest ones; places outside take the colour of the edge. The block needs at
 * least one pixel.
 */
#pragma once

#include "platform/filters/EachPixel.h"

namespace filters {

// A place between pixels takes its colour from the four around it.
struct Sampler {
    explicit Sampler(const Pixels& pixels)
        : planes(pixels)
        , width(pixels.area().width())
        , right(float(pixels.area().width() - 1))
        , bottom(float(pixels.area().height() - 1)) {}

    FILTERS_INLINE Color operator()(float x, float y) const {
        // Pixel centres lie at halves: x = 2.25 becomes 1.75, a quarter of pixel 1 and three
        // quarters of pixel 2.
        x = held(x - 0.5f, 0, right);
        y = held(y - 0.5f, 0, bottom);
        const int left = int(x), top = int(y);
        const float partX = x - float(left), partY = y - float(top);
        // On the last column or row the part is 0, and the step of 0 avoids reading beyond the
        // plane.
        const int here = top * width + left, next = partX > 0 ? 1 : 0, below = partY > 0 ? width : 0;
        const auto value = [&](const float* plane) __attribute__((always_inline)) {
            return mixed(mixed(plane[here], plane[here + next], partX),
                         mixed(plane[here + below], plane[here + below + next], partX), partY);
        };
        return {value(planes.red), value(planes.green), value(planes.blue), value(planes.alpha)};
    }

    loops::Planes planes;
    int width;
    float right, bottom;
};

} // namespace filters
