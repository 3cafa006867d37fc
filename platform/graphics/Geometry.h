#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

class Coder;

// y grows downwards everywhere; a positive angle turns clockwise as seen.

struct CGPoint {
    double x = 0;
    double y = 0;

    bool operator==(const CGPoint&) const = default;
};

constexpr CGPoint operator+(CGPoint a, CGPoint b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr CGPoint operator-(CGPoint a, CGPoint b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr CGPoint operator*(CGPoint point, double factor) {
    return {point.x * factor, point.y * factor};
}
inline double distance(CGPoint a, CGPoint b) {
    return std::hypot(a.x - b.x, a.y - b.y);
}

struct CGSize {
    double width = 0;
    double height = 0;

    bool operator==(const CGSize&) const = default;
};

constexpr CGSize operator*(CGSize size, double factor) {
    return {size.width * factor, size.height * factor};
}

struct UIEdgeInsets {
    double top = 0;
    double left = 0;
    double bottom = 0;
    double right = 0;

    bool operator==(const UIEdgeInsets&) const = default;
};

struct CGRect {
    CGPoint origin;
    CGSize size;

    constexpr CGRect() = default;
    constexpr CGRect(CGPoint origin, CGSize size)
        : origin(origin)
        , size(size) {}
    constexpr CGRect(double x, double y, double width, double height)
        : origin{x, y}
        , size{width, height} {}

    // Holds nothing, not even a point: the start of every union and the answer where nothing is shared.
    static constexpr CGRect null() { return {infinity, infinity, 0, 0}; }
    static constexpr CGRect infinite() { return {-largest / 2, -largest / 2, largest, largest}; }
    static constexpr CGRect fromEdges(double minX, double minY, double maxX, double maxY) {
        return {minX, minY, maxX - minX, maxY - minY};
    }

    // A negative size reaches to the left or upwards.
    constexpr double minX() const { return size.width < 0 ? origin.x + size.width : origin.x; }
    constexpr double minY() const { return size.height < 0 ? origin.y + size.height : origin.y; }
    constexpr double maxX() const { return size.width < 0 ? origin.x : origin.x + size.width; }
    constexpr double maxY() const { return size.height < 0 ? origin.y : origin.y + size.height; }
    constexpr double midX() const { return origin.x + size.width / 2; }
    constexpr double midY() const { return origin.y + size.height / 2; }
    constexpr double width() const { return size.width < 0 ? -size.width : size.width; }
    constexpr double height() const { return size.height < 0 ? -size.height : size.height; }

    constexpr bool isNull() const { return origin.x == infinity || origin.y == infinity; }
    constexpr bool isEmpty() const { return isNull() || size.width == 0 || size.height == 0; }
    constexpr bool isInfinite() const { return *this == infinite(); }

    constexpr CGRect offsetBy(double dx, double dy) const {
        return {origin.x + dx, origin.y + dy, size.width, size.height};
    }
    // Negative values grow the rectangle; null when nothing is left.
    constexpr CGRect insetBy(double dx, double dy) const { return inset({dy, dx, dy, dx}); }
    constexpr CGRect inset(const UIEdgeInsets& by) const {
        if (isNull()) return *this;
        const CGRect left = fromEdges(minX() + by.left, minY() + by.top, maxX() - by.right, maxY() - by.bottom);
        return left.size.width < 0 || left.size.height < 0 ? null() : left;
    }
    constexpr CGRect union_(const CGRect& other) const {
        if (isNull()) return other;
        if (other.isNull()) return *this;
        return fromEdges(std::min(minX(), other.minX()), std::min(minY(), other.minY()), std::max(maxX(), other.maxX()),
                         std::max(maxY(), other.maxY()));
    }
    // Null when the rectangles lie apart.
    constexpr CGRect intersection(const CGRect& other) const {
        if (isNull() || other.isNull()) return null();
        const double left = std::max(minX(), other.minX()), right = std::min(maxX(), other.maxX());
        const double top = std::max(minY(), other.minY()), bottom = std::min(maxY(), other.maxY());
        return left > right || top > bottom ? null() : fromEdges(left, top, right, bottom);
    }
    // Rectangles that only touch do not intersect.
    constexpr bool intersects(const CGRect& other) const {
        return std::max(minX(), other.minX()) < std::min(maxX(), other.maxX()) &&
               std::max(minY(), other.minY()) < std::min(maxY(), other.maxY());
    }
    // The right and the lower edge do not belong to the rectangle.
    constexpr bool contains(CGPoint point) const {
        return point.x >= minX() && point.x < maxX() && point.y >= minY() && point.y < maxY();
    }
    constexpr bool contains(const CGRect& other) const { return !other.isNull() && union_(other) == standardized(); }
    constexpr CGRect standardized() const { return isNull() ? *this : CGRect(minX(), minY(), width(), height()); }
    // The smallest rectangle with whole coordinates that holds this one.
    CGRect integral() const {
        if (isNull()) return *this;
        return fromEdges(std::floor(minX()), std::floor(minY()), std::ceil(maxX()), std::ceil(maxY()));
    }

    bool operator==(const CGRect&) const = default;

private:
    static constexpr double infinity = std::numeric_limits<double>::infinity();
    static constexpr double largest = std::numeric_limits<double>::max();
};

// x' = a x + c y + tx, y' = b x + d y + ty
struct CGAffineTransform {
    double a = 1, b = 0;
    double c = 0, d = 1;
    double tx = 0, ty = 0;

    static CGAffineTransform translation(double x, double y) { return {1, 0, 0, 1, x, y}; }
    static CGAffineTransform scale(double x, double y) { return {x, 0, 0, y, 0, 0}; }
    static CGAffineTransform rotation(double angle) {
        return {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
    }

    // First this one, then `next`.
    CGAffineTransform concatenating(const CGAffineTransform& next) const {
        return {a * next.a + b * next.c,
                a * next.b + b * next.d,
                c * next.a + d * next.c,
                c * next.b + d * next.d,
                tx * next.a + ty * next.c + next.tx,
                tx * next.b + ty * next.d + next.ty};
    }
    // These put the new step first.
    CGAffineTransform translatedBy(double x, double y) const { return translation(x, y).concatenating(*this); }
    CGAffineTransform scaledBy(double x, double y) const { return scale(x, y).concatenating(*this); }
    CGAffineTransform rotatedBy(double angle) const { return rotation(angle).concatenating(*this); }
    // A transform that cannot be inverted comes back as it is.
    CGAffineTransform inverted() const;

    bool isIdentity() const { return *this == CGAffineTransform(); }
    bool operator==(const CGAffineTransform&) const = default;
};

constexpr CGPoint applying(CGPoint point, const CGAffineTransform& t) {
    return {t.a * point.x + t.c * point.y + t.tx, t.b * point.x + t.d * point.y + t.ty};
}
constexpr CGSize applying(CGSize size, const CGAffineTransform& t) {
    return {t.a * size.width + t.c * size.height, t.b * size.width + t.d * size.height};
}
// The upright box around the transformed rectangle.
CGRect applying(const CGRect& rect, const CGAffineTransform& transform);

// Row vectors: the translation stands in m41, m42, m43.
struct CATransform3D {
    double m11 = 1, m12 = 0, m13 = 0, m14 = 0;
    double m21 = 0, m22 = 1, m23 = 0, m24 = 0;
    double m31 = 0, m32 = 0, m33 = 1, m34 = 0;
    double m41 = 0, m42 = 0, m43 = 0, m44 = 1;

    static CATransform3D from(const CGAffineTransform& t) {
        return {.m11 = t.a, .m12 = t.b, .m21 = t.c, .m22 = t.d, .m41 = t.tx, .m42 = t.ty};
    }
    static CATransform3D translation(double x, double y, double z);
    static CATransform3D scale(double x, double y, double z);
    // Around the axis (x, y, z), which need not have length 1. No axis, no rotation.
    static CATransform3D rotation(double angle, double x, double y, double z);

    // First this one, then `next`.
    CATransform3D concatenating(const CATransform3D& next) const;
    // These put the new step first.
    CATransform3D translatedBy(double x, double y, double z) const { return translation(x, y, z).concatenating(*this); }
    CATransform3D scaledBy(double x, double y, double z) const { return scale(x, y, z).concatenating(*this); }
    CATransform3D rotatedBy(double angle, double x, double y, double z) const {
        return rotation(angle, x, y, z).concatenating(*this);
    }
    // A transform that cannot be inverted comes back as it is.
    CATransform3D inverted() const;

    bool isIdentity() const { return *this == CATransform3D(); }
    // What the transform does within the plane z = 0 is a CGAffineTransform.
    bool isAffine() const;
    CGAffineTransform affine() const { return {m11, m12, m21, m22, m41, m42}; }

    bool operator==(const CATransform3D&) const = default;
};

// [x, y]
void code(Coder& c, CGPoint& point);
// [width, height]
void code(Coder& c, CGSize& size);
// [[x, y], [width, height]]
void code(Coder& c, CGRect& rect);
// [a, b, c, d, tx, ty]
void code(Coder& c, CGAffineTransform& transform);
// {"m11": …, "m12": …, … "m44": …}
void fields(Coder& c, CATransform3D& transform);
