#pragma once

#include <atomic>
#include <memory>
#include <utility>

// A shared part that is made when it is first needed, on whatever thread. Until then it costs one pointer.
template <class T>
class Lazy {
public:
    Lazy() = default;
    explicit Lazy(std::shared_ptr<T> part)
        : made(new std::shared_ptr<T>(std::move(part))) {}
    Lazy(const Lazy&) = delete;
    Lazy& operator=(const Lazy&) = delete;
    ~Lazy() { delete made.load(std::memory_order_acquire); }

    bool isMade() const noexcept { return made.load(std::memory_order_relaxed) != nullptr; }

    // The part, or nothing when nobody needed it yet.
    std::shared_ptr<T> peek() const {
        const auto* part = made.load(std::memory_order_acquire);
        return part ? *part : nullptr;
    }

    template <class Make>
    const std::shared_ptr<T>& get(Make make) const {
        if (const auto* part = made.load(std::memory_order_acquire)) return *part;
        auto fresh = std::make_unique<std::shared_ptr<T>>(make());
        std::shared_ptr<T>* earlier = nullptr;
        if (made.compare_exchange_strong(earlier, fresh.get(), std::memory_order_acq_rel)) return *fresh.release();
        return *earlier;
    }

private:
    mutable std::atomic<std::shared_ptr<T>*> made = nullptr;
};
