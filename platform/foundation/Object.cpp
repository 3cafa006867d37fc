#include "platform/foundation/Object.h"

#include <QString>

#include <climits>
#include <cstdlib>
#include <cxxabi.h>
#include <memory>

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
    const char* mangled = typeid(*this).name();
    const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), &std::free);
    const QString name = QString::fromLatin1(readable ? readable.get() : mangled);
    const auto parameters = name.indexOf(u'<');
    const auto scope = name.lastIndexOf(QLatin1String("::"), parameters < 0 ? -1 : parameters);
    return scope < 0 ? name : name.mid(scope + 2);
}

Construction::Construction(void* memory, std::size_t size) noexcept
    : begin(static_cast<const std::byte*>(memory)), end(begin + size), outer(std::exchange(innermost, this)) {}

Construction::~Construction() { innermost = outer; }

Construction* Construction::around(const void* member) noexcept {
    const auto* address = static_cast<const std::byte*>(member);
    for (auto* each = innermost; each; each = each->outer) {
        if (!std::less<>{}(address, each->begin) && std::less<>{}(address, each->end)) return each;
    }
    return nullptr;
}
