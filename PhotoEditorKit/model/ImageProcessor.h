#pragma once

#include "PhotoEditorKit/model/AdjustmentValues.h"
#include "platform/foundation/Object.h"

class CIImage;

// Photos with their adjustments. All results only say how a picture is made; nothing is painted yet. Values are those
// that take effect, see `AdjustmentValues::effectiveValues`.
namespace ImageProcessor {

// No preview has more pixels on its longer side. Larger pictures are made as sharp as that looks.
constexpr double longestPreview = 2048;

// A smaller form of a picture has to know how many pixels that has on its longer side, and gets the same look.
Ref<CIImage> apply(const Ref<CIImage>& image, const AdjustmentValues::Values& values, double wholeSide = 0);
// Takes colours and tones about back to what they were before `apply`.
Ref<CIImage> invert(const Ref<CIImage>& image, const AdjustmentValues::Values& values);

// The adjusted picture where the mask is white, the source where it is black. The mask is stretched to the source.
Ref<CIImage> blend(const Ref<CIImage>& adjusted, const Ref<CIImage>& source, const Ref<CIImage>& mask);
// What the mask covers in red.
Ref<CIImage> maskOverlay(const Ref<CIImage>& image, const Ref<CIImage>& mask, double opacity);

// In whole pixels. A scale that doesn't make it smaller leaves the image as it is.
Ref<CIImage> downscale(const Ref<CIImage>& image, double scale);

} // namespace ImageProcessor
