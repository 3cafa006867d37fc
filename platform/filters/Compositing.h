#pragma once

#include "platform/filters/CIImage.h"
#include "platform/graphics/CGBlendMode.h"

// Two pictures in one. Blend modes work on the numbers that bitmaps store, as layers do; dissolves and masks mix light.
namespace filters {

// An absent background is clear.
Ref<CIImage> blended(CGBlendMode mode, const Ref<CIImage>& image, const Ref<CIImage>& background);

// The larger of the two numbers in each channel, alpha too: the union of two masks.
Ref<CIImage> maximumCompositing(const Ref<CIImage>& image, const Ref<CIImage>& background);

Ref<CIImage> dissolveTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, double time);

// Where the mask is white the image, where it is black or clear the background, which may be absent.
Ref<CIImage> blendWithMask(const Ref<CIImage>& image, const Ref<CIImage>& background, const Ref<CIImage>& mask);

} // namespace filters
