#include "animated-image/ImageAnimationCache.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/CAAnimation.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

qint64 byteSize(const Ref<CGImage>& picture) {
    return picture ? picture->bytesPerRow() * picture->height() : 0;
}

// Drawn small, a picture has smaller ones beside it that take almost as much again.
constexpr int timesInMemory = 2;

class FrameAnimation final : public CAPropertyAnimation {
public:
    FrameAnimation(std::shared_ptr<ImageAnimationKeyframes> frames, bool isForScreen)
        : CAPropertyAnimation(u"contents"_s)
        , frames(std::move(frames))
        , isForScreen(isForScreen) {}

    Ref<CAAnimation> copy() const override { return make<FrameAnimation>(*this); }

protected:
    AnimationValue value(double progress, const AnimationValue& current) const override {
        const int index = frames->indexAt(progress);
        const Ref<CGImage> picture = isForScreen ? frames->frameForScreen(index) : frames->frame(index);
        return picture ? picture : current;
    }

private:
    const std::shared_ptr<ImageAnimationKeyframes> frames;
    const bool isForScreen;
};

} // namespace

ImageAnimationCache& ImageAnimationCache::shared() {
    static ImageAnimationCache cache;
    return cache;
}

Ref<UIImage> ImageAnimationCache::frame(const ZqAnimatedImage& image, int index) const {
    constexpr int atOnce = 8;
    const Ref<UIImage> frame = image.animatedImageFrameAtIndex(index);
    const Ref<CGImage> picture = frame ? frame->cgImage() : nullptr;
    int halvings = 0;
    while (byteSize(picture) >> 2 * halvings > byteLimit / atOnce)
        ++halvings;
    if (halvings == 0) return frame;
    const QImage smaller = picture->reduced(2 * halvings, 2 * halvings).pixels;
    return make<UIImage>(make<CGImage>(smaller), frame->scale() * smaller.width() / picture->width(),
                         frame->orientation());
}

ImageAnimationKeyframes::ImageAnimationKeyframes(const Ref<ZqAnimatedImage>& image, ImageAnimationCache& cache)
    : image(image)
    , cache(cache)
    , share(cache) {
    for (int i = 0; i < image->animatedImageFrameCount(); ++i)
        ends.push_back(totalTime() + image->animatedImageDurationAtIndex(i));
}

int ImageAnimationKeyframes::indexAt(double progress) const {
    const auto frame = std::ranges::upper_bound(ends, progress * totalTime());
    return std::clamp(int(frame - ends.begin()), 0, std::max(int(ends.size()) - 1, 0));
}

Ref<CGImage> ImageAnimationKeyframes::frame(int index) {
    for (int i = index; i >= 0; --i) {
        if (const Ref<CGImage> picture = read(i)) return picture;
    }
    for (int i = index + 1; i < int(ends.size()); ++i) {
        if (const Ref<CGImage> picture = read(i)) return picture;
    }
    return nullptr;
}

Ref<CGImage> ImageAnimationKeyframes::read(int index) {
    for (;;) {
        if (const auto picture = known(index)) return *picture;
        step(index);
    }
}

int ImageAnimationKeyframes::firstOnTheWay(int index) const {
    const int first = image->animatedImageFirstNeededAtIndex(index);
    return first < next && next <= index ? int(next) : first;
}

void ImageAnimationKeyframes::step(int index) {
    const std::lock_guard guard(decoding);
    // Another thread may have been there meanwhile.
    if (known(index)) return;
    const int due = firstOnTheWay(index);
    const Ref<UIImage> frame = cache.frame(*image, due);
    keep(due, frame ? frame->cgImage() : nullptr);
    next = due + 1;
}

std::optional<Ref<CGImage>> ImageAnimationKeyframes::known(int index) const {
    const std::lock_guard guard(lock);
    const auto found = kept.find(index);
    return found != kept.end() ? std::optional(found->second) : std::nullopt;
}

void ImageAnimationKeyframes::keep(int index, const Ref<CGImage>& picture) {
    const std::lock_guard guard(lock);
    if (!kept.emplace(index, picture).second) return;
    order.push_back(index);
    keptBytes += timesInMemory * byteSize(picture);
    while (order.size() > 1 && keptBytes > share.available()) {
        keptBytes -= timesInMemory * byteSize(kept.extract(order.front()).mapped());
        order.pop_front();
    }
    share.set(keptBytes);
}

Ref<CGImage> ImageAnimationKeyframes::frameForScreen(int index) {
    // Takes no longer than painting does.
    constexpr qint64 quick = 16 << 20;
    const bool isQuick =
        known(index) || (index - firstOnTheWay(index) + 1) * image->animatedImageBytesPerFrame() <= quick;
    const Ref<CGImage> picture = isQuick ? frame(index) : nullptr;
    const std::lock_guard guard(lock);
    wanted = index;
    if (isQuick) return shown = picture;
    if (!std::exchange(isFetching, true)) fetch();
    return shown;
}

// One at a time, so that others get their turn in between, and nothing goes on for a view that has gone.
void ImageAnimationKeyframes::fetch() {
    DispatchQueue::global().async([self = weak_from_this()] {
        const auto frames = self.lock();
        if (!frames) return;
        int index = 0;
        {
            const std::lock_guard guard(frames->lock);
            index = frames->wanted;
        }
        frames->step(index);
        const std::lock_guard guard(frames->lock);
        const auto picture = frames->kept.find(index);
        frames->isFetching = picture == frames->kept.end();
        if (frames->isFetching) return frames->fetch();
        if (picture->second) frames->shown = picture->second;
        DispatchQueue::main().async([self] {
            if (const auto frames = self.lock(); frames && frames->arrived) frames->arrived();
        });
    });
}

ImageAnimation imageAnimation(const Ref<ZqAnimatedImage>& image, double repeatCount, double speed,
                              std::function<void()> arrived) {
    const auto frames = std::make_shared<ImageAnimationKeyframes>(image);
    frames->arrived = std::move(arrived);
    const auto animation = make<FrameAnimation>(frames, bool(frames->arrived));
    animation->repeatCount = repeatCount;
    animation->beginTime = AVCoreAnimationBeginTimeAtZero;
    animation->duration = frames->totalTime() / speed;
    animation->isRemovedOnCompletion = false;
    return {animation, frames->totalTime()};
}
