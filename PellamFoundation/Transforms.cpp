#include "PellamFoundation/Transforms.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

namespace {

using Vector = DecomposedTransform::Vector;

Vector row(double x, double y, double z) {
    return {float(x), float(y), float(z)};
}

float length(const Vector& v) {
    return std::sqrt(v[0] * v[0] + v[1] * v[1] + v[2] * v[2]);
}

using Matrix = std::array<double, 16>;

// As precise as the transforms in files from phones.
CATransform3D inSinglePrecision(const CATransform3D& transform) {
    auto members = std::bit_cast<Matrix>(transform);
    for (double& member : members)
        member = float(member);
    return std::bit_cast<CATransform3D>(members);
}

// It has no inverse; then its surroundings lend it their axes.
bool isFlat(const CATransform3D& transform) {
    return std::ranges::count(decomposed(transform).scale, 0.0F) > 0;
}

} // namespace

DecomposedTransform decomposed(const CATransform3D& t) {
    const Vector x = row(t.m11, t.m12, t.m13), y = row(t.m21, t.m22, t.m23), z = row(t.m31, t.m32, t.m33);
    const Vector scale{length(x), length(y), length(z)};
    const float acrossY = y[2] / scale[1], acrossZ = z[2] / scale[2];
    return {.translation = row(t.m41, t.m42, t.m43),
            .rotation = {std::atan2(acrossY, acrossZ), std::atan2(-x[2] / scale[0], std::hypot(acrossY, acrossZ)),
                         std::atan2(x[1] / scale[0], x[0] / scale[0])},
            .scale = scale};
}

CATransform3D rotated(const CATransform3D& transform, float x, float y, float z) {
    const std::array angles{x, y, z};
    CATransform3D result = inSinglePrecision(transform);
    for (std::size_t axis = 0; axis < 3; ++axis) {
        const auto inverse = std::bit_cast<Matrix>(isFlat(result) ? CATransform3D() : result.inverted());
        const double* direction = &inverse[4 * axis];
        const double angle = float(angles[axis] * std::numbers::pi / 180);
        result = inSinglePrecision(result.rotatedBy(angle, direction[0], direction[1], direction[2]));
    }
    return result;
}

CATransform3D rotated(const CATransform3D& transform, const DecomposedTransform::Vector& radians) {
    constexpr double degrees = 180 / std::numbers::pi;
    return rotated(transform, float(radians[0] * degrees), float(radians[1] * degrees), float(radians[2] * degrees));
}
