#pragma once

#include "platform/foundation/Object.h"

#include <vector>

class CGImage;

// Something to be found in a photo.
class VNRequest : public Object {
public:
    // The photo is upright.
    virtual void perform(const Ref<CGImage>& photo) = 0;
};

// Asks a photo. All results are upright, however the camera was held: `orientation` says that as cameras number it.
// Works on the caller's thread.
class VNImageRequestHandler : public Object {
public:
    explicit VNImageRequestHandler(const Ref<CGImage>& image, int orientation = 1);

    // Throws what a request throws. That nothing was found is no error: the request has no results then.
    void perform(const std::vector<Ref<VNRequest>>& requests) const;

    const Ref<CGImage>& photo() const { return upright; }

private:
    Ref<CGImage> upright;
};
