#include "animated-image/ImageAnimationCache.h"

#include "platform/filters/Parallel.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/CAAnimation.h"

#include <algorithm>
#include <limits>

namespace {

std::vector<Ref<UIImage>> framesOf(const ZqAnimatedImage& image) {
    std::vector<Ref<UIImage>> frames(std::size_t(image.animatedImageFrameCount()));
    const auto read = [&](int i) { frames[std::size_t(i)] = image.animatedImageFrameAtIndex(i); };
    if (image.animatedImageFramesStandAlone()) {
        filters::inParallel(int(frames.size()), read);
    } else {
        for (int i = 0; i < int(frames.size()); ++i)
            read(i);
    }
    return frames;
}

ImageAnimationKeyframes extracted(const ZqAnimatedImage& image) {
    ImageAnimationKeyframes result;
    int index = 0;
    for (const auto& frame : framesOf(image)) {
        result.totalTime += image.animatedImageDurationAtIndex(index++);
        const auto picture = frame ? frame->cgImage() : nullptr;
        // The time of a damaged frame goes to its neighbour.
        if (picture) {
            result.frames.push_back(picture);
            result.times.push_back(result.totalTime);
            result.byteSize += picture->bytesPerRow() * picture->height();
        } else if (!result.times.empty()) {
            result.times.back() = result.totalTime;
        }
    }
    if (result.totalTime <= 0) result.times.clear();
    for (double& time : result.times)
        time /= result.totalTime;
    return result;
}

} // namespace

ImageAnimationCache& ImageAnimationCache::shared() {
    static ImageAnimationCache cache;
    return cache;
}

ImageAnimationKeyframes ImageAnimationCache::keyframes(const Ref<ZqAnimatedImage>& image) {
    const auto find = [&, key = Weak<ZqAnimatedImage>(image)] {
        return std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.image == key; });
    };
    {
        const std::lock_guard guard(lock);
        if (const auto known = find(); known != entries.end()) {
            entries.splice(entries.end(), entries, known);
            return known->value;
        }
    }
    auto value = extracted(*image);

    // What goes is released outside of the lock.
    std::list<Entry> removed;
    const std::lock_guard guard(lock);
    // Another thread may have done the same meanwhile.
    if (const auto known = find(); known != entries.end()) return known->value;
    entries.push_back({image, value});
    for (auto entry = entries.begin(); entry != entries.end();) {
        const auto next = std::next(entry);
        if (entry->image.isGone()) removed.splice(removed.end(), entries, entry);
        entry = next;
    }
    qint64 total = 0;
    for (const Entry& entry : entries)
        total += entry.value.byteSize;
    while (total > byteLimit) {
        total -= entries.front().value.byteSize;
        removed.splice(removed.end(), entries, entries.begin());
    }
    return value;
}

qint64 ImageAnimationCache::totalBytes() const {
    const std::lock_guard guard(lock);
    qint64 total = 0;
    for (const Entry& entry : entries)
        total += entry.value.byteSize;
    return total;
}

ImageAnimation imageAnimation(const Ref<ZqAnimatedImage>& image, double repeatCount, double speed) {
    const auto [frames, times, totalTime, byteSize] = ImageAnimationCache::shared().keyframes(image);
    auto animation = make<CAKeyframeAnimation>(QStringLiteral("contents"));
    animation->values.assign(frames.begin(), frames.end());
    animation->keyTimes = times;
    animation->repeatCount = repeatCount;
    animation->beginTime = AVCoreAnimationBeginTimeAtZero;
    animation->duration = totalTime / speed;
    animation->isRemovedOnCompletion = false;
    return {animation, totalTime};
}
