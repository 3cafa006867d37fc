#pragma once

#include "platform/graphics/Geometry.h"

#include <array>

// What a transform does in space, apart from perspective and slant. Angles are radians.
struct DecomposedTransform {
    using Vector = std::array<float, 3>;

    Vector translation;
    Vector rotation;
    Vector scale;
};
DecomposedTransform decomposed(const CATransform3D& transform);

// Turned about its own axes: x first, then y as it lies by then, then z. In degrees.
CATransform3D rotated(const CATransform3D& transform, float x, float y, float z);
CATransform3D rotated(const CATransform3D& transform, const DecomposedTransform::Vector& radians);
