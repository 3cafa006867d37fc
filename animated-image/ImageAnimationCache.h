#pragma once

#include "animated-image/ZqAnimatedImage.h"

#include <list>
#include <mutex>
#include <vector>

class CAKeyframeAnimation;
class CGImage;

// The frames of a moving image as a layer plays them.
struct ImageAnimationKeyframes {
    std::vector<Ref<CGImage>> frames;
    // When each frame ends, in parts of the total; empty when that is 0.
    std::vector<double> times;
    // In seconds.
    double totalTime = 0;
    qint64 byteSize = 0;
};

// Keeps the frames of the images that were used last, for as long as the images live. For any thread.
class ImageAnimationCache {
public:
    static ImageAnimationCache& shared();

    explicit ImageAnimationCache(qint64 byteLimit = 64 << 20)
        : byteLimit(byteLimit) {}

    ImageAnimationKeyframes keyframes(const Ref<ZqAnimatedImage>& image);
    qint64 totalBytes() const;

private:
    struct Entry {
        Weak<ZqAnimatedImage> image;
        ImageAnimationKeyframes value;
    };

    const qint64 byteLimit;
    mutable std::mutex lock;
    // The longest unused first.
    std::list<Entry> entries;
};

struct ImageAnimation {
    Ref<CAKeyframeAnimation> animation;
    // Of one round at speed 1.
    double totalTime;
};
// To be added to a layer whose contents are the image.
ImageAnimation imageAnimation(const Ref<ZqAnimatedImage>& image, double repeatCount, double speed);
