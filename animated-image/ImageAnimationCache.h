#pragma once

#include "platform/foundation/Object.h"

#include <QtGlobal>

#include <vector>

class CAKeyframeAnimation;
class CGImage;
class ZqAnimatedImage;

// The frames of a moving image as a layer plays them.
struct ImageAnimationKeyframes {
    std::vector<Ref<CGImage>> frames;
    // When each frame ends, in parts of the total; empty when that is 0.
    std::vector<double> times;
    // In seconds.
    double totalTime = 0;
    qint64 byteSize = 0;
};

// The same for an image that plays for as long as it is in the cache, which holds 64 MiB. For any thread.
ImageAnimationKeyframes keyframes(const Ref<ZqAnimatedImage>& image);

struct ImageAnimation {
    Ref<CAKeyframeAnimation> animation;
    // Of one round at speed 1.
    double totalTime;
};
// To be added to a layer whose contents are the image.
ImageAnimation imageAnimation(const Ref<ZqAnimatedImage>& image, double repeatCount, double speed);
