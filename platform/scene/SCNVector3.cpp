#include "platform/scene/SCNVector3.h"

#include "platform/layers/TransformParts.h"

#include <algorithm>
#include <cmath>

double SCNVector3::length() const {
    return std::hypot(x, y, z);
}

SCNVector3 operator+(const SCNVector3& a, const SCNVector3& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}

SCNVector3 operator-(const SCNVector3& a, const SCNVector3& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}

SCNVector3 operator*(const SCNVector3& vector, double factor) {
    return {vector.x * factor, vector.y * factor, vector.z * factor};
}

double dot(const SCNVector3& a, const SCNVector3& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

SCNVector3 mapped(const SCNVector3& point, const CATransform3D& t) {
    const auto [x, y, z] = point;
    return {x * t.m11 + y * t.m21 + z * t.m31 + t.m41, x * t.m12 + y * t.m22 + z * t.m32 + t.m42,
            x * t.m13 + y * t.m23 + z * t.m33 + t.m43};
}

SCNVector3 translation(const CATransform3D& transform) {
    return {transform.m41, transform.m42, transform.m43};
}

SCNQuaternion SCNQuaternion::rotation(double angle, const SCNVector3& axis) {
    const double length = axis.length();
    if (length == 0) return {};
    const SCNVector3 part = axis * (std::sin(angle / 2) / length);
    return {part.x, part.y, part.z, std::cos(angle / 2)};
}

SCNQuaternion SCNQuaternion::eulerAngles(const SCNVector3& angles) {
    return of(CATransform3D::rotation(angles.x, 1, 0, 0)
                  .concatenating(CATransform3D::rotation(angles.y, 0, 1, 0))
                  .concatenating(CATransform3D::rotation(angles.z, 0, 0, 1)));
}

SCNQuaternion SCNQuaternion::of(const CATransform3D& t) {
    const auto row = [](double x, double y, double z) {
        const SCNVector3 vector{x, y, z};
        const double length = vector.length();
        return length > 0 ? vector * (1 / length) : vector;
    };
    const SCNVector3 a = row(t.m11, t.m12, t.m13), b = row(t.m21, t.m22, t.m23), c = row(t.m31, t.m32, t.m33);
    // The largest part is worked out first: the others are divided by it.
    const std::array squares{1 + a.x - b.y - c.z, 1 - a.x + b.y - c.z, 1 - a.x - b.y + c.z, 1 + a.x + b.y + c.z};
    const auto largest = std::ranges::max_element(squares) - squares.begin();
    const double size = std::sqrt(squares[std::size_t(largest)]);
    if (!(size > 0)) return {};
    const double f = 0.5 / size;
    switch (largest) {
    case 0:
        return {size / 2, (a.y + b.x) * f, (a.z + c.x) * f, (b.z - c.y) * f};
    case 1:
        return {(a.y + b.x) * f, size / 2, (b.z + c.y) * f, (c.x - a.z) * f};
    case 2:
        return {(a.z + c.x) * f, (b.z + c.y) * f, size / 2, (a.y - b.x) * f};
    default:
        return {(b.z - c.y) * f, (c.x - a.z) * f, (a.y - b.x) * f, size / 2};
    }
}

CATransform3D SCNQuaternion::transform() const {
    CATransform3D t;
    t.m11 = 1 - 2 * (y * y + z * z), t.m12 = 2 * (x * y + z * w), t.m13 = 2 * (x * z - y * w);
    t.m21 = 2 * (x * y - z * w), t.m22 = 1 - 2 * (x * x + z * z), t.m23 = 2 * (y * z + x * w);
    t.m31 = 2 * (x * z + y * w), t.m32 = 2 * (y * z - x * w), t.m33 = 1 - 2 * (x * x + y * y);
    return t;
}

SCNVector3 SCNQuaternion::eulerAngles() const {
    const auto [x, y, z] = TransformParts(transform()).rotation;
    return {x, y, z};
}

double mixed(double from, double to, double progress) {
    return from + (to - from) * progress;
}

SCNVector3 mixed(const SCNVector3& from, const SCNVector3& to, double progress) {
    return from + (to - from) * progress;
}

SCNQuaternion mixed(const SCNQuaternion& from, SCNQuaternion to, double progress) {
    double cosine = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    if (cosine < 0) {
        to = {-to.x, -to.y, -to.z, -to.w};
        cosine = -cosine;
    }
    double before = 1 - progress, after = progress;
    // Close to each other a straight way is the same, and divides by nothing small.
    if (cosine < 0.9995) {
        const double angle = std::acos(cosine), sine = std::sin(angle);
        before = std::sin(before * angle) / sine;
        after = std::sin(after * angle) / sine;
    }
    const SCNQuaternion q{from.x * before + to.x * after, from.y * before + to.y * after,
                          from.z * before + to.z * after, from.w * before + to.w * after};
    const double length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    if (!(length > 0)) return {};
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}
