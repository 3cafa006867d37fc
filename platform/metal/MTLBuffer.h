#pragma once

#include "platform/foundation/Object.h"

#include <cstddef>
#include <cstdlib>
#include <memory>

// Plain memory, all 0 at first, for whoever works on it.
class MTLBuffer final : public Object {
public:
    // Nothing when memory does not hold it.
    static Ref<MTLBuffer> withLength(std::size_t length) {
        void* memory = std::calloc(length, 1);
        return memory ? make<MTLBuffer>(memory, length) : nullptr;
    }
    MTLBuffer(void* memory, std::size_t length)
        : length(length)
        , memory(memory, &std::free) {}

    template <class T>
    T* contents() const {
        return static_cast<T*>(memory.get());
    }

    const std::size_t length;

private:
    const std::unique_ptr<void, void (*)(void*)> memory;
};
