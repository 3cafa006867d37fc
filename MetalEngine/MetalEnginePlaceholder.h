#pragma once

#include "platform/foundation/Object.h"

#include <optional>

// What one step of a frame hands to a later one. It is empty until that frame is worked out.
template <class T>
class MetalEnginePlaceholder final : public Object {
public:
    MetalEnginePlaceholder() = default;
    explicit MetalEnginePlaceholder(T value)
        : contents(std::move(value)) {}

    std::optional<T> contents;
};
