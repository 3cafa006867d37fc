#pragma once

#include "platform/graphics/Geometry.h"

#include <array>

// A transform taken apart, so that an animation can change one part and leave the others, or mix two transforms without
// squashing what turns: first scale, then rotation about x, y and z, then translation, then perspective.
struct TransformParts {
    std::array<double, 3> scale{1, 1, 1};
    std::array<double, 3> rotation{};
    std::array<double, 3> translation{};
    std::array<double, 4> perspective{0, 0, 0, 1};

    explicit TransformParts(const CATransform3D& transform);
    CATransform3D composed() const;
};

// Turns the shorter way round.
CATransform3D interpolated(const CATransform3D& from, const CATransform3D& to, double progress);
