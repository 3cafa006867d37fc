/*
 * Splits a matrix into scale, rotation, translation and perspective, and multiplies such parts
 * together again. Points are rows here, so in a product the left matrix acts first. To mix two
 * transforms, both are split, their rotations are mixed as quaternions and the other parts number
 * by number, and the result is composed.
 */
#include "platform/layers/TransformParts.h"

#include <algorithm>
#include <cmath>

namespace {

using Row = std::array<double, 3>;

double dot(const Row& a, const Row& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

// The turn without its scale, as a quaternion: x, y, z, w.
std::array<double, 4> quaternion(const std::array<double, 3>& rotation) {
    // Starts with no turn and multiplies each axis on from the left, which makes x act first, then
    // y, then z. A quarter turn about z alone gives 0, 0, 0.707, 0.707.
    std::array<double, 4> result{0, 0, 0, 1};
    for (int axis = 0; axis < 3; ++axis) {
        std::array<double, 4> turn{0, 0, 0, std::cos(rotation[axis] / 2)};
        turn[axis] = std::sin(rotation[axis] / 2);
        const auto& [ax, ay, az, aw] = turn;
        const auto [bx, by, bz, bw] = result;
        result = {aw * bx + ax * bw + ay * bz - az * by, aw * by - ax * bz + ay * bw + az * bx,
                  aw * bz + ax * by - ay * bx + az * bw, aw * bw - ax * bx - ay * by - az * bz};
    }
    return result;
}

// Needs a quaternion of length 1. The signs are those for row vectors: a quarter turn about z
// gives m11 = 0 and m12 = 1, so the x axis lands on the y axis.
CATransform3D rotation(const std::array<double, 4>& q) {
    const auto& [x, y, z, w] = q;
    CATransform3D result;
    result.m11 = 1 - 2 * (y * y + z * z);
    result.m12 = 2 * (x * y + w * z);
    result.m13 = 2 * (x * z - w * y);
    result.m21 = 2 * (x * y - w * z);
    result.m22 = 1 - 2 * (x * x + z * z);
    result.m23 = 2 * (y * z + w * x);
    result.m31 = 2 * (x * z + w * y);
    result.m32 = 2 * (y * z - w * x);
    result.m33 = 1 - 2 * (x * x + y * y);
    return result;
}

CATransform3D composed(const TransformParts& parts, const std::array<double, 4>& turn) {
    CATransform3D result = CATransform3D::scale(parts.scale[0], parts.scale[1], parts.scale[2])
                               .concatenating(rotation(turn))
                               .concatenating(CATransform3D::translation(parts.translation[0], parts.translation[1],
                                                                         parts.translation[2]));
    // Only the last column differs from the identity; it has to come last to undo the split in the
    // constructor.
    CATransform3D perspective;
    perspective.m14 = parts.perspective[0];
    perspective.m24 = parts.perspective[1];
    perspective.m34 = parts.perspective[2];
    perspective.m44 = parts.perspective[3];
    return perspective.isIdentity() ? result : result.concatenating(perspective);
}

} // namespace

TransformParts::TransformParts(const CATransform3D& t) {
    std::array<Row, 3> rows{{{t.m11, t.m12, t.m13}, {t.m21, t.m22, t.m23}, {t.m31, t.m32, t.m33}}};
    translation = {t.m41, t.m42, t.m43};

    // transform = affine x perspective, so its last column is the affine part applied to the perspective.
    if (t.m14 != 0 || t.m24 != 0 || t.m34 != 0 || t.m44 != 1) {
        CATransform3D affine = t;
        affine.m14 = affine.m24 = affine.m34 = 0;
        affine.m44 = 1;
        // The inverse of the affine part takes it out of the last column again. For a shift of 100
        // along z before a perspective of -0.002, m44 is 0.8, and -100 * -0.002 + 0.8 gives back
        // the 1.
        const CATransform3D inverse = affine.inverted();
        const std::array<double, 4> last{t.m14, t.m24, t.m34, t.m44};
        const std::array<std::array<double, 4>, 4> m{{{inverse.m11, inverse.m12, inverse.m13, 0},
                                                      {inverse.m21, inverse.m22, inverse.m23, 0},
                                                      {inverse.m31, inverse.m32, inverse.m33, 0},
                                                      {inverse.m41, inverse.m42, inverse.m43, 1}}};
        for (int row = 0; row < 4; ++row)
            perspective[row] = m[row][0] * last[0] + m[row][1] * last[1] + m[row][2] * last[2] + m[row][3] * last[3];
    }

    for (int i = 0; i < 3; ++i) {
        // The length of a row is the scale of its axis. A row of zeros stays as it is, since it
        // has no direction to keep.
        scale[i] = std::sqrt(dot(rows[i], rows[i]));
        if (scale[i] == 0) continue;
        for (double& value : rows[i])
            value /= scale[i];
    }
    const Row cross{rows[0][1] * rows[1][2] - rows[0][2] * rows[1][1],
                    rows[0][2] * rows[1][0] - rows[0][0] * rows[1][2],
                    rows[0][0] * rows[1][1] - rows[0][1] * rows[1][0]};
    // A transform flattened along z has lost its third direction. The cross product restores it,
    // so that the rotation can be read, while the scale stays 0.
    if (scale[2] == 0) rows[2] = cross;
    if (dot(cross, rows[2]) < 0) {
        // A mirror: one negative scale. Which axis it was cannot be told; the one that needs no turn is the natural
        // one.
        const int axis = rows[0][0] < 0 || rows[1][1] >= 0 ? 0 : 1;
        scale[axis] = -scale[axis];
        for (double& value : rows[axis])
            value = -value;
    }
    // Reads the angles for the order x, y, z. The second argument for y is never negative, so y
    // stays within a quarter turn either way.
    rotation = {std::atan2(rows[1][2], rows[2][2]), std::atan2(-rows[0][2], std::hypot(rows[1][2], rows[2][2])),
                std::atan2(rows[0][1], rows[0][0])};
}

CATransform3D TransformParts::composed() const {
    // Without the colons the name would find this method instead of the function above.
    return ::composed(*this, quaternion(rotation));
}

CATransform3D interpolated(const CATransform3D& from, const CATransform3D& to, double progress) {
    // Equal ends skip the split, so that no rounding creeps into a transform that stands still.
    if (from == to) return to;
    TransformParts parts(from);
    const TransformParts end(to);
    const auto mix = [&](auto& values, const auto& others) {
        for (std::size_t i = 0; i < values.size(); ++i)
            values[i] += (others[i] - values[i]) * progress;
    };
    std::array<double, 4> turn = quaternion(parts.rotation), endTurn = quaternion(end.rotation);
    double cosine = 0;
    for (int i = 0; i < 4; ++i)
        cosine += turn[i] * endTurn[i];
    // A quaternion and its negative mean the same turn, and the sign picks the nearer one. From 0
    // to 270 degrees about z the cosine is -0.707, so the end is flipped and the turn goes 90
    // degrees backwards.
    const double side = cosine < 0 ? -1 : 1;
    // Rounding can push the cosine just above 1, for which acos gives no number.
    const double angle = std::acos(std::min(cosine * side, 1.0));
    const bool isTurning = angle > 1e-9;
    // For nearly equal turns the sine in the divisor approaches zero, so plain linear weights take
    // over.
    const double ofStart = isTurning ? std::sin((1 - progress) * angle) / std::sin(angle) : 1 - progress;
    const double ofEnd = (isTurning ? std::sin(progress * angle) / std::sin(angle) : progress) * side;
    for (int i = 0; i < 4; ++i)
        turn[i] = turn[i] * ofStart + endTurn[i] * ofEnd;
    mix(parts.scale, end.scale);
    mix(parts.translation, end.translation);
    mix(parts.perspective, end.perspective);
    return composed(parts, turn);
}
