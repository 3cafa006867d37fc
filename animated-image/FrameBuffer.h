#pragma once

#include "animated-image/ImageAnimationCache.h"

#include <map>
#include <memory>
#include <mutex>

// Decodes the frames of a moving image ahead of their time, and keeps as many as memory allows: if that is all of them,
// each is decoded once. It begins with one frame and grows by one each time, so that many images get started together,
// and gives frames up when memory runs short. For any thread.
class FrameBuffer : public std::enable_shared_from_this<FrameBuffer> {
public:
    // A `maxSize` in bytes of 0 leaves the limit to the memory of the computer.
    FrameBuffer(const Ref<ZqAnimatedImage>& image, qint64 maxSize)
        : image(image)
        , maxSize(maxSize) {}

    struct Frame {
        // Nothing for a damaged one.
        Ref<UIImage> image;
    };
    // Absent while it is not there yet. It is taken out unless there is room for all.
    std::optional<Frame> take(int index);
    // Sees to it that the frames from this one on get here.
    void fetch(int index);

    // Makes room: what is left is the frame to be shown next.
    void keepOnly(int index);
    // Nothing more is decoded.
    void end();

    int count() const;
    // How many frames may be kept now.
    int limit() const;

private:
    void fetchSome();
    // False when nothing is missing.
    bool fetchOne();
    std::optional<int> firstMissing() const;
    // After each change of the frames.
    void countBytes();

    const Ref<ZqAnimatedImage> image;
    const qint64 maxSize;
    mutable std::mutex lock;
    std::map<int, Frame> frames;
    ImageAnimationCache::Share share{ImageAnimationCache::shared()};
    // From where on frames are wanted, how many now, and how many at most.
    int first = 0;
    int ahead = 0;
    int most = 1;
    bool isFetching = false;
    bool hasEnded = false;
};
