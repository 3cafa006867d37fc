#pragma once

#include "animated-image/ZqAnimatedImage.h"

#include <atomic>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

class CAAnimation;
class CGImage;

// Counts what moving images keep decoded, on pages, in lists and in exports, so that all together stay within a limit.
// For any thread.
class ImageAnimationCache {
public:
    static ImageAnimationCache& shared();

    explicit ImageAnimationCache(qint64 byteLimit = 300 << 20)
        : byteLimit(byteLimit) {}

    qint64 totalBytes() const { return bytes; }

    // What one of them keeps. Given back at its end.
    class Share {
    public:
        explicit Share(ImageAnimationCache& cache)
            : cache(cache) {}
        Share(const Share&) = delete;
        Share& operator=(const Share&) = delete;
        ~Share() { set(0); }

        void set(qint64 bytes) { cache.bytes += bytes - own.exchange(bytes); }
        // How much it may keep now, in all.
        qint64 available() const { return cache.byteLimit - cache.bytes + own; }

    private:
        ImageAnimationCache& cache;
        std::atomic<qint64> own = 0;
    };

    // The frame as it is played: a few of them must fit into memory, so the largest come smaller.
    Ref<UIImage> frame(const ZqAnimatedImage& image, int index) const;

private:
    const qint64 byteLimit;
    std::atomic<qint64> bytes = 0;
};

// The frames of a moving image as a layer plays them, decoded when they are due. Those that were decoded last stay for
// as long as there is room. For any thread.
class ImageAnimationKeyframes : public std::enable_shared_from_this<ImageAnimationKeyframes> {
public:
    explicit ImageAnimationKeyframes(const Ref<ZqAnimatedImage>& image,
                                     ImageAnimationCache& cache = ImageAnimationCache::shared());

    // In seconds.
    double totalTime() const { return ends.empty() ? 0 : ends.back(); }
    // What is to be seen at a part of the total, 0…1.
    int indexAt(double progress) const;

    // Waits until the frame is there. A damaged one leaves the one before it on screen, or that after it at the
    // beginning. Nothing when none can be read.
    Ref<CGImage> frame(int index);

    // For a screen, which cannot wait: where it would take long, this is the frame that was shown last, if any, and
    // `arrived` is called on the main loop when the right one is there. Dropping the frames ends the work.
    Ref<CGImage> frameForScreen(int index);
    std::function<void()> arrived;

private:
    Ref<CGImage> read(int index);
    // Decodes one frame on the way to this one.
    void step(int index);
    int firstOnTheWay(int index) const;
    // Absent while it is not there.
    std::optional<Ref<CGImage>> known(int index) const;
    void keep(int index, const Ref<CGImage>& picture);
    void fetch();

    const Ref<ZqAnimatedImage> image;
    ImageAnimationCache& cache;
    // When each frame ends, in seconds.
    std::vector<double> ends;

    std::mutex decoding;
    // What the decoder gives without going back.
    std::atomic<int> next = 0;

    mutable std::mutex lock;
    ImageAnimationCache::Share share;
    // Nothing for a damaged one.
    std::map<int, Ref<CGImage>> kept;
    // The longest kept first.
    std::deque<int> order;
    qint64 keptBytes = 0;
    // On a screen.
    Ref<CGImage> shown;
    int wanted = 0;
    bool isFetching = false;
};

struct ImageAnimation {
    Ref<CAAnimation> animation;
    // Of one round at speed 1.
    double totalTime;
};
// To be added to a layer whose contents are the image. With `arrived` it is for a screen.
ImageAnimation imageAnimation(const Ref<ZqAnimatedImage>& image, double repeatCount, double speed,
                              std::function<void()> arrived = nullptr);
