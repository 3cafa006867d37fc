#include "animated-image/FrameBuffer.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/ProcessInfo.h"

#include <algorithm>

std::optional<FrameBuffer::Frame> FrameBuffer::take(int index) {
    const std::lock_guard guard(lock);
    const auto found = frames.find(index);
    if (found == frames.end()) return std::nullopt;
    const Frame frame = found->second;
    if (most < image->animatedImageFrameCount()) frames.erase(found);
    countBytes();
    return frame;
}

void FrameBuffer::fetch(int index) {
    const std::lock_guard guard(lock);
    first = index;
    ahead = std::min(ahead + 1, most);
    if (!hasEnded && !std::exchange(isFetching, true)) fetchSome();
}

// A few at a time, so that others get their turn in between.
void FrameBuffer::fetchSome() {
    DispatchQueue::global().async([self = shared_from_this()] {
        constexpr int atOnce = 4;
        for (int i = 0; i < atOnce; ++i) {
            if (!self->fetchOne()) return;
        }
        self->fetchSome();
    });
}

bool FrameBuffer::fetchOne() {
    const int allowed = std::min(limit(), image->animatedImageFrameCount());
    std::optional<int> index;
    {
        const std::lock_guard guard(lock);
        most = allowed;
        ahead = std::min(ahead, most);
        index = firstMissing();
        isFetching = index.has_value();
    }
    if (!index) return false;
    Frame frame{ImageAnimationCache::shared().frame(*image, *index)};
    const std::lock_guard guard(lock);
    if (!hasEnded) frames.emplace(*index, std::move(frame));
    countBytes();
    return true;
}

std::optional<int> FrameBuffer::firstMissing() const {
    for (int i = 0; i < ahead && !hasEnded; ++i) {
        const int index = (first + i) % image->animatedImageFrameCount();
        if (!frames.contains(index)) return index;
    }
    return std::nullopt;
}

void FrameBuffer::keepOnly(int index) {
    std::map<int, Frame> others;
    const std::lock_guard guard(lock);
    others.swap(frames);
    if (auto next = others.extract(index)) frames.insert(std::move(next));
    ahead = 0;
    countBytes();
}

void FrameBuffer::countBytes() {
    share.set(qint64(frames.size()) * image->animatedImageBytesPerFrame());
}

void FrameBuffer::end() {
    const std::lock_guard guard(lock);
    hasEnded = true;
}

int FrameBuffer::count() const {
    const std::lock_guard guard(lock);
    return int(frames.size());
}

int FrameBuffer::limit() const {
    const ProcessInfo& computer = ProcessInfo::processInfo();
    constexpr double least = 10 << 20;
    double size =
        std::max(std::min(double(computer.physicalMemory()) * 0.2, double(computer.freeMemory()) * 0.6), least);
    if (maxSize > 0) size = std::min(size, double(maxSize));
    size = std::min(size, double(share.available()));
    const qint64 unknown = 1024, bytesPerFrame = image->animatedImageBytesPerFrame();
    return int(std::clamp(size / double(bytesPerFrame > 0 ? bytesPerFrame : unknown), 1.0, 512.0));
}
