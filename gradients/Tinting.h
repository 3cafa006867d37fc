#pragma once

#include "gradients/Gradient.h"

#include <optional>

class CGContext;
struct CGRect;

// Pictures in a colour. An image without pixels comes back as it is.

// Mixed with the colour as the gradient says; shape and alpha of the picture stay.
Ref<UIImage> tinted(const Ref<UIImage>& image, const std::optional<Gradient>& gradient);
// The shape of the picture in one flat colour.
Ref<UIImage> fillAlpha(const Ref<UIImage>& image, const UIColor& fillColor);

// One pixel a point, at least one pixel. The colour counts for `GradientType::color` only.
Ref<UIImage> gradientImage(GradientType type, const UIColor& color, const CGRect& frame);
// To fill letters with: the colour itself for `GradientType::color`. A pattern knows the `Gradient` that it came from,
// see `gradientOf`. A frame that begins before (0, 0) reaches there, too.
UIColor gradientPatternColor(GradientType type, const std::optional<UIColor>& color, const CGRect& frame);
// What a colour of `gradientPatternColor` was made from.
Gradient gradientOf(const UIColor& color);
