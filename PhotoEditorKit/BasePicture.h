#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <memory>

class CGImage;
class CIImage;
class RestingPicture;
class UIImage;

// A picture that lies under the adjustments: the photo itself, or what a crop, a change of an area or a clean-up made
// of it. It never changes and is known by its identity. The main thread owns it.
class BasePicture final : public Object {
public:
    explicit BasePicture(const Ref<CGImage>& pixels);
    ~BasePicture() override;

    CGSize size() const { return extent; }
    // Clear if the disk gives nothing back.
    Ref<CGImage> pixels() const;
    bool isLost() const;
    Ref<CIImage> image() const;
    // One pixel a point.
    Ref<UIImage> uiImage() const;

    // Nobody sees it for now: it may leave the memory until somebody asks for it.
    void rest();
    bool isResting() const { return !present; }

private:
    const CGSize extent;
    mutable Ref<CGImage> present;
    std::shared_ptr<const RestingPicture> resting;
    mutable bool lacksPixels = false;
    bool isLeaving = false;
    mutable bool isWanted = true;
};
