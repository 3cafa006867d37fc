#pragma once

#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIImage.h"

// Width / height as seen.
double aspectRatio(const Ref<UIImage>& image);

// All results are upright. Nothing comes where there is nothing to show, as for a size without area.

enum class ResizeMode { fitInside = 1, cover = 2 };

// As large as fits inside the box, or as small as covers it; whole in both cases. One pixel a point.
Ref<UIImage> resizedImage(const Ref<UIImage>& image, CGSize box, ResizeMode mode, CGInterpolationQuality quality);
// Exactly that size, one pixel a point.
Ref<UIImage> resizedImage(const Ref<UIImage>& image, CGSize size, CGInterpolationQuality quality);
// As large as fits inside the size, at the scale of the image.
Ref<UIImage> resizedByDrawing(const Ref<UIImage>& image, CGSize box);

// The image in the middle of a clear ground, if one of its sides is shorter than 500 pixels on a sharp screen: other
// programs show very small pictures badly.
Ref<UIImage> padImageToMinimumSize(const Ref<UIImage>& image);

// Whether what is seen of it would be lost on a dark ground, such as black letters.
bool isLostOnDark(const Ref<UIImage>& image);

// Opaque becomes clear and the other way round: a mask of what lies around the picture.
Ref<UIImage> invertingAlpha(const Ref<UIImage>& image);

struct TrimmedImage {
    Ref<UIImage> image;
    // In pixels.
    CGRect crop;
};
// Cut to what is visible: pixels of any alpha, or only (almost) opaque ones. Without any: no image, an empty rectangle.
TrimmedImage trimmingTransparentBorders(const Ref<UIImage>& image, bool anyAlpha);

// Faint edges go, strong ones get harder steps: for letters that are cut out of a sheet.
Ref<UIImage> edgeCleaned(const Ref<UIImage>& image);
