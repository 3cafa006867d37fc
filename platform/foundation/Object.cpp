#include "platform/foundation/Object.h"

#include "platform/foundation/TypeName.h"

#include <climits>

namespace {

// Far below zero: references made and dropped by a destructor never bring the count back to the point of deletion.
constexpr int over = INT_MIN / 2;

thread_local Construction* innermost = nullptr;

} // namespace

void Life::release() noexcept {
    if (owners.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
    owners.store(over, std::memory_order_release);
    delete object;
}

bool Life::retainIfAlive() noexcept {
    int count = owners.load(std::memory_order_acquire);
    while (count > 0) {
        if (owners.compare_exchange_weak(count, count + 1, std::memory_order_acq_rel)) return true;
    }
    return false;
}

void Life::unwatch() noexcept {
    if (watchers.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
}

void Life::end() noexcept {
    owners.store(over, std::memory_order_release);
    unwatch();
}

QString Object::className() const {
    return unqualifiedName(typeid(*this));
}

Construction::Construction(Object* object, const void* memory, std::size_t size) noexcept
    : object(object)
    , begin(static_cast<const std::byte*>(memory))
    , end(begin + size)
    , outer(std::exchange(innermost, this)) {}

Construction::~Construction() {
    innermost = outer;
}

Construction* Construction::around(const void* member) noexcept {
    const auto* address = static_cast<const std::byte*>(member);
    for (auto* each = innermost; each; each = each->outer) {
        if (!std::less<>{}(address, each->begin) && std::less<>{}(address, each->end)) return each;
    }
    return nullptr;
}
