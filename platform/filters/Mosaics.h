#pragma once

#include "platform/filters/CIImage.h"

// Patterns made out of a picture. Where chance has a hand, it is always the same one.
namespace filters {

// Squares, hexagons, splinters of one colour each. With a size below 1 the image is unchanged.
Ref<CIImage> pixellate(const Ref<CIImage>& image, CGPoint center, double scale);
Ref<CIImage> hexagonalPixellate(const Ref<CIImage>& image, CGPoint center, double scale);
Ref<CIImage> crystallize(const Ref<CIImage>& image, CGPoint center, double radius);

// Grains of that many pixels a side.
Ref<CIImage> dither(const Ref<CIImage>& image, double intensity, double size = 1);

// White dots on black, the larger the brighter the image.
Ref<CIImage> dotScreen(const Ref<CIImage>& image, CGPoint center, double width, double angle, double sharpness);

} // namespace filters
