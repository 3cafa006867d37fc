#pragma once

#include "platform/filters/CIImage.h"

class UIColor;

// Ways from one picture to another, beside the dissolve. At time 0 exactly the image, at time 1 exactly the target.
// Angles turn clockwise from the right.
namespace filters {

// The target enters in the direction of the angle behind an edge as soft as the width.
Ref<CIImage> swipeTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, const CGRect& extent, double angle,
                             double width, double time);
// The same in bars along the angle, each later than the one before it by the offset.
Ref<CIImage> barsSwipeTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, double angle, double width,
                                 double barOffset, double time);
Ref<CIImage> flashTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, CGPoint center,
                             const CGRect& extent, const UIColor& color, double time);
// A round wave runs outwards and leaves the target behind. The scale says how far it bends the picture.
Ref<CIImage> rippleTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, CGPoint center,
                              const CGRect& extent, double width, double scale, double time);
// The image is rolled up in the direction of the angle and shows its back.
Ref<CIImage> pageCurlTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, const Ref<CIImage>& backside,
                                const CGRect& extent, double angle, double radius, double time);

} // namespace filters
