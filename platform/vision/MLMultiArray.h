#pragma once

#include "platform/foundation/Object.h"

#include <vector>

// Numbers for a model, and their arrangement. The last index runs fastest.
struct MLShapedArray {
    std::vector<int> shape;
    std::vector<float> scalars;

    bool operator==(const MLShapedArray&) const = default;
};

// The same, shared by those who work on it.
class MLMultiArray : public Object {
public:
    // Without shape and numbers.
    MLMultiArray() = default;
    // All 0. Throws when a side is negative or memory does not hold it.
    explicit MLMultiArray(std::vector<int> shape);
    explicit MLMultiArray(MLShapedArray values)
        : values(std::move(values)) {}

    const std::vector<int>& shape() const { return values.shape; }
    std::size_t count() const { return values.scalars.size(); }
    float* data() { return values.scalars.data(); }
    const float* data() const { return values.scalars.data(); }
    const MLShapedArray& shapedArray() const { return values; }

private:
    MLShapedArray values;
};
