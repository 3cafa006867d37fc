#pragma once

#include "platform/graphics/Geometry.h"

class Coder;

// How the frame of a crop lay over the picture, so that the crop can be shown and changed again.
struct CropTransformation {
    CGPoint offset;
    double rotation = 0;
    double scale = 1;
    bool manualZoomed = false;
    CGRect intialMaskFrame;
    CGRect maskFrame;
    CGRect scrollBounds;
    bool horizontallyFlipped = false;
    bool verticallyFlipped = false;

    CropTransformation() = default;
    // The crop in the middle of the picture.
    CropTransformation(CGSize cropSize, CGSize imageSize);

    void fields(Coder& c);
    bool operator==(const CropTransformation&) const = default;
};
