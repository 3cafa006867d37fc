#include "platform/graphics/Geometry.h"

#include <array>
#include <bit>

CGAffineTransform CGAffineTransform::inverted() const {
    const double determinant = a * d - b * c;
    if (determinant == 0 || !std::isfinite(determinant)) return *this;
    return {d / determinant,
            -b / determinant,
            -c / determinant,
            a / determinant,
            (c * ty - d * tx) / determinant,
            (b * tx - a * ty) / determinant};
}

CGRect applying(const CGRect& rect, const CGAffineTransform& t) {
    if (rect.isNull() || rect.isInfinite()) return rect;
    const CGPoint origin = applying(rect.origin, t);
    const double across = t.a * rect.size.width, down = t.c * rect.size.height;
    const double acrossY = t.b * rect.size.width, downY = t.d * rect.size.height;
    return CGRect::fromEdges(origin.x + std::min(across, 0.0) + std::min(down, 0.0),
                             origin.y + std::min(acrossY, 0.0) + std::min(downY, 0.0),
                             origin.x + std::max(across, 0.0) + std::max(down, 0.0),
                             origin.y + std::max(acrossY, 0.0) + std::max(downY, 0.0));
}

CATransform3D CATransform3D::translation(double x, double y, double z) {
    CATransform3D t;
    t.m41 = x, t.m42 = y, t.m43 = z;
    return t;
}

CATransform3D CATransform3D::scale(double x, double y, double z) {
    CATransform3D t;
    t.m11 = x, t.m22 = y, t.m33 = z;
    return t;
}

CATransform3D CATransform3D::rotation(double angle, double x, double y, double z) {
    const double length = std::hypot(x, y, z);
    CATransform3D t;
    if (length == 0) return t;
    x /= length, y /= length, z /= length;
    const double cosine = std::cos(angle), sine = std::sin(angle), rest = 1 - cosine;
    t.m11 = cosine + x * x * rest, t.m12 = x * y * rest + z * sine, t.m13 = x * z * rest - y * sine;
    t.m21 = y * x * rest - z * sine, t.m22 = cosine + y * y * rest, t.m23 = y * z * rest + x * sine;
    t.m31 = z * x * rest + y * sine, t.m32 = z * y * rest - x * sine, t.m33 = cosine + z * z * rest;
    return t;
}

CATransform3D CATransform3D::concatenating(const CATransform3D& next) const {
    using Matrix = std::array<double, 16>;
    const auto left = std::bit_cast<Matrix>(*this), right = std::bit_cast<Matrix>(next);
    Matrix product{};
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            for (int k = 0; k < 4; ++k)
                product[4 * row + column] += left[4 * row + k] * right[4 * k + column];
        }
    }
    return std::bit_cast<CATransform3D>(product);
}

CATransform3D CATransform3D::inverted() const {
    // Minors of the upper and of the lower two rows.
    const double s0 = m11 * m22 - m21 * m12, s1 = m11 * m23 - m21 * m13, s2 = m11 * m24 - m21 * m14;
    const double s3 = m12 * m23 - m22 * m13, s4 = m12 * m24 - m22 * m14, s5 = m13 * m24 - m23 * m14;
    const double c0 = m31 * m42 - m41 * m32, c1 = m31 * m43 - m41 * m33, c2 = m31 * m44 - m41 * m34;
    const double c3 = m32 * m43 - m42 * m33, c4 = m32 * m44 - m42 * m34, c5 = m33 * m44 - m43 * m34;
    const double determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    if (determinant == 0 || !std::isfinite(determinant)) return *this;
    const double k = 1 / determinant;
    return {(m22 * c5 - m23 * c4 + m24 * c3) * k,  (-m12 * c5 + m13 * c4 - m14 * c3) * k,
            (m42 * s5 - m43 * s4 + m44 * s3) * k,  (-m32 * s5 + m33 * s4 - m34 * s3) * k,
            (-m21 * c5 + m23 * c2 - m24 * c1) * k, (m11 * c5 - m13 * c2 + m14 * c1) * k,
            (-m41 * s5 + m43 * s2 - m44 * s1) * k, (m31 * s5 - m33 * s2 + m34 * s1) * k,
            (m21 * c4 - m22 * c2 + m24 * c0) * k,  (-m11 * c4 + m12 * c2 - m14 * c0) * k,
            (m41 * s4 - m42 * s2 + m44 * s0) * k,  (-m31 * s4 + m32 * s2 - m34 * s0) * k,
            (-m21 * c3 + m22 * c1 - m23 * c0) * k, (m11 * c3 - m12 * c1 + m13 * c0) * k,
            (-m41 * s3 + m42 * s1 - m43 * s0) * k, (m31 * s3 - m32 * s1 + m33 * s0) * k};
}

bool CATransform3D::isAffine() const {
    return m13 == 0 && m14 == 0 && m23 == 0 && m24 == 0 && m31 == 0 && m32 == 0 && m33 == 1 && m34 == 0 && m43 == 0 &&
           m44 == 1;
}
