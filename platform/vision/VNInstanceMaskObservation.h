#pragma once

#include "platform/vision/VNImageRequestHandler.h"

#include <QImage>

#include <set>

class CVPixelBuffer;

// The things that stand out in a photo. They are numbered from 1.
class VNInstanceMaskObservation : public Object {
public:
    explicit VNInstanceMaskObservation(const Ref<CGImage>& mask);

    const std::set<int>& allInstances() const { return instances; }
    // One byte a point, the number of the thing that is there; 0 is the ground. Smaller than the photo.
    const Ref<CVPixelBuffer>& instanceMask() const { return labels; }

    // Both are as large as the photo, unless the second is cropped to what it shows. The first has one byte a pixel.
    // For a picture to keep there is `cutOut`, which also takes the old ground out of the edges.
    Ref<CVPixelBuffer> scaledMask(const std::set<int>& wanted, const VNImageRequestHandler& handler) const;
    Ref<CVPixelBuffer> maskedImage(const std::set<int>& wanted, const VNImageRequestHandler& handler,
                                   bool isCropped) const;

private:
    Ref<CGImage> maskOf(const std::set<int>& wanted) const;

    Ref<CGImage> mask;
    std::set<int> instances;
    Ref<CVPixelBuffer> labels;
    // Of each point the thing that is nearest: soft edges belong to somebody, too.
    QImage nearest;
};
