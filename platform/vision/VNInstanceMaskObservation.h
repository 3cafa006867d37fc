#pragma once

#include "platform/vision/VNImageRequestHandler.h"

class CVPixelBuffer;

// The things that stand out in a photo, all together. `clickedThing` finds a single one.
class VNInstanceMaskObservation : public Object {
public:
    explicit VNInstanceMaskObservation(const Ref<CGImage>& mask)
        : mask(mask) {}

    // Them alone, each at its place. For a picture to keep there is `cutOut`, which also takes the old ground out of
    // the edges.
    Ref<CVPixelBuffer> maskedImage(const VNImageRequestHandler& handler) const;

private:
    Ref<CGImage> mask;
};
