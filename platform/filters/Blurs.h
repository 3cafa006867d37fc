#pragma once

#include "platform/filters/CIImage.h"

// Every pixel spreads over its surroundings; the image grows by as much. Large radii are worked out on reduced copies,
// so they cost less than middling ones.
namespace filters {

// The radius is the standard deviation.
Ref<CIImage> gaussianBlur(const Ref<CIImage>& image, double radius);
// The radius is half the side of the square.
Ref<CIImage> boxBlur(const Ref<CIImage>& image, double radius);
// A disc, as bright points look through a lens.
Ref<CIImage> bokehBlur(const Ref<CIImage>& image, double radius);
// A level streak to both sides.
Ref<CIImage> motionBlur(const Ref<CIImage>& image, double radius);

// Each channel takes the largest value within the radius: shapes grow by it all round.
Ref<CIImage> morphologyMaximum(const Ref<CIImage>& image, double radius);

} // namespace filters
