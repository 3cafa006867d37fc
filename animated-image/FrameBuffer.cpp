#include "animated-image/FrameBuffer.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/ProcessInfo.h"

#include <algorithm>

std::optional<FrameBuffer::Frame> FrameBuffer::take(int index) {
    const std::lock_guard guard(lock);
    const auto found = frames.find(index);
    if (found == frames.end()) return std::nullopt;
    const Frame frame = found->second;
    if (ahead < image->animatedImageFrameCount()) frames.erase(found);
    return frame;
}

void FrameBuffer::fetch(int index) {
    const std::lock_guard guard(lock);
    if (hasEnded || int(frames.size()) == image->animatedImageFrameCount()) return;
    wanted = index;
    if (std::exchange(isFetching, true)) return;
    DispatchQueue::global().async([self = shared_from_this()] {
        while (const auto first = self->nextRequest())
            self->read(*first);
    });
}

std::optional<int> FrameBuffer::nextRequest() {
    const int most = std::min(limit(), image->animatedImageFrameCount());
    const std::lock_guard guard(lock);
    isFetching = wanted && !hasEnded;
    ahead = std::min(ahead + isFetching, most);
    return isFetching ? std::exchange(wanted, std::nullopt) : std::nullopt;
}

void FrameBuffer::read(int first) {
    const int count = image->animatedImageFrameCount();
    for (int i = 0;; ++i) {
        const int index = (first + i) % count;
        {
            const std::lock_guard guard(lock);
            if (hasEnded || i >= ahead) return;
            if (frames.contains(index)) continue;
        }
        Frame frame{image->animatedImageFrameAtIndex(index)};
        const std::lock_guard guard(lock);
        if (!hasEnded) frames.emplace(index, std::move(frame));
    }
}

void FrameBuffer::keepOnly(int index) {
    std::map<int, Frame> others;
    const std::lock_guard guard(lock);
    others.swap(frames);
    if (auto next = others.extract(index)) frames.insert(std::move(next));
    ahead = 0;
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
    const qint64 unknown = 1024, bytesPerFrame = image->animatedImageBytesPerFrame();
    return int(std::clamp(size / double(bytesPerFrame > 0 ? bytesPerFrame : unknown), 1.0, 512.0));
}
