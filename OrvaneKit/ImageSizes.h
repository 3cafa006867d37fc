#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class UIImage;
class UIImageView;

// Both sides are longer than 0.
bool hasSize(const UIImage& image);

// As high as the target, or for a picture in landscape format as wide. The other side may reach beyond it.
Ref<UIImage> resizedToFit(const Ref<UIImage>& image, CGSize target);

// What the image takes when it lies whole within the frame of its view, or covers it. Nothing without an image.
CGSize aspectFitImageSize(const UIImageView& view);
CGSize aspectFillImageSize(const UIImageView& view);
