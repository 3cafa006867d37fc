#pragma once

#include "platform/filters/CIImage.h"

#include <optional>

// How images are put somewhere else. What is shrunk is averaged, what is enlarged changes evenly from pixel to pixel; a
// slanting edge is smooth, an upright one stays sharp.
namespace filters {

// Clear if the transform leaves nothing of the image.
Ref<CIImage> moved(const Ref<CIImage>& image, const CGAffineTransform& transform);

// Shows the four-sided part between the corners as a rectangle from (0, 0) on, of that size or as large as the longer
// of the opposite sides. Nothing when the corners do not make such a part.
Ref<CIImage> perspectiveCorrection(const Ref<CIImage>& image, CGPoint topLeft, CGPoint topRight, CGPoint bottomRight,
                                   CGPoint bottomLeft, std::optional<CGSize> size = {});

// Sharper than `moved`. The aspect ratio is an additional factor for the width.
Ref<CIImage> lanczosScaleTransform(const Ref<CIImage>& image, double scale, double aspectRatio = 1);

// Averages of 2^across by 2^down pixels each; cell 0 begins at 0.
Ref<CIImage> reduced(const Ref<CIImage>& image, int across, int down);

} // namespace filters
