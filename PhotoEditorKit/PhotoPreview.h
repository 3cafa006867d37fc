#pragma once

#include "platform/graphics/Geometry.h"

class CGImage;
class CIImage;

// A picture as large as the screen shows it. Reducing a large photo holds up the main loop: whoever opens the photo
// editor makes this before, on any thread.
struct PhotoPreview {
    PhotoPreview(const Ref<CGImage>& picture, double longestSide);

    // Of its longer side, in pixels, for a screen of that size.
    static double sideFor(CGSize screen);

    Ref<CGImage> picture;
    double longestSide;
    Ref<CIImage> image;
};

// Painted once, since each picture of a drag begins with it.
Ref<CIImage> reduced(const Ref<CIImage>& image, double scale);
