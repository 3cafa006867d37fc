#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class Coder;
class UIImage;

// The corners of a crop in a unit square. It travels with the crop and takes no part in cutting the picture out. The
// default looks transposed, but it is what projects hold.
struct CropRegion {
    CGPoint topLeft{0, 0};
    CGPoint topRight{0, 1};
    CGPoint bottomLeft{1, 0};
    CGPoint bottomRight{1, 1};

    void fields(Coder& c);
    bool operator==(const CropRegion&) const = default;
};

// What an element shows of its picture.
struct CropInfo {
    // The picture is scaled, turned and then moved, all around the middle of the crop. A negative scale turns it by
    // half.
    CGPoint translation;
    double rotation = 0;
    double scale = 1;
    // The window, and the size in which the whole picture lay beneath it.
    CGSize cropSize;
    CGSize imageViewSize;
    CropRegion cropRegion;

    void fields(Coder& c);
    bool operator==(const CropInfo&) const = default;
};

// As many pixels as the picture has points there. Nothing when the crop has no area, or no end.
Ref<UIImage> applyCropInfo(const Ref<UIImage>& image, const CropInfo& crop);
