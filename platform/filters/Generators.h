#pragma once

#include "platform/filters/CIImage.h"

class UIColor;

// Images without end that are made from nothing.
namespace filters {

// The first colour up to the first radius, the second from the other one on.
Ref<CIImage> radialGradient(CGPoint center, double radius0, double radius1, const UIColor& color0,
                            const UIColor& color1);
// Eased at both ends.
Ref<CIImage> smoothLinearGradient(CGPoint point0, CGPoint point1, const UIColor& color0, const UIColor& color1);
// Every pixel another colour, always the same ones.
Ref<CIImage> randomGenerator();

} // namespace filters
