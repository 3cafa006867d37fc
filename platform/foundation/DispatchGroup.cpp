#include "platform/foundation/DispatchGroup.h"

#include "platform/foundation/DispatchQueue.h"

#include <mutex>
#include <utility>
#include <vector>

struct DispatchGroup::Members {
    std::mutex lock;
    int count = 0;
    std::vector<std::function<void()>> waiting;
};

DispatchGroup::DispatchGroup()
    : members(std::make_shared<Members>()) {}

void DispatchGroup::enter() const {
    const std::lock_guard guard(members->lock);
    ++members->count;
}

void DispatchGroup::leave() const {
    const std::lock_guard guard(members->lock);
    if (--members->count > 0) return;
    for (auto& block : std::exchange(members->waiting, {}))
        DispatchQueue::main().async(std::move(block));
}

void DispatchGroup::notify(std::function<void()> block) const {
    const std::lock_guard guard(members->lock);
    if (members->count > 0) {
        members->waiting.push_back(std::move(block));
    } else {
        DispatchQueue::main().async(std::move(block));
    }
}
