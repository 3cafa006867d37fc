#pragma once

#include "platform/filters/Pixels.h"

// For steps that let the pixels at the edges go on.
namespace filters {

// Pixels that the rectangle covers wholly.
Area coveredPart(const CGRect& rect);
// The pixels that the rectangle covers whole or, if there are none, those that it touches.
Area solidPart(const CGRect& extent);
// What an image that goes on shows there, out of its solid part: at least the nearest pixel.
Area nearest(const Area& area, const Area& solid);
// From the nearest part to the whole area.
Pixels extended(const Pixels& pixels, const Area& area);

} // namespace filters
