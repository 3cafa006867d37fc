#pragma once

#include "platform/graphics/Geometry.h"

// Space, other than the screen, has y pointing up. It is measured in metres.
struct SCNVector3 {
    double x = 0, y = 0, z = 0;

    double length() const;

    bool operator==(const SCNVector3&) const = default;
};

SCNVector3 operator+(const SCNVector3& a, const SCNVector3& b);
SCNVector3 operator-(const SCNVector3& a, const SCNVector3& b);
SCNVector3 operator*(const SCNVector3& vector, double factor);
double dot(const SCNVector3& a, const SCNVector3& b);

// Where a transform takes a point, and the point (0, 0, 0).
SCNVector3 mapped(const SCNVector3& point, const CATransform3D& transform);
SCNVector3 translation(const CATransform3D& transform);

// A turn in space, of length 1.
struct SCNQuaternion {
    double x = 0, y = 0, z = 0, w = 1;

    static SCNQuaternion rotation(double angle, const SCNVector3& axis);
    // About x, then y, then z.
    static SCNQuaternion eulerAngles(const SCNVector3& angles);
    // The turn that a transform contains beside its scale.
    static SCNQuaternion of(const CATransform3D& transform);

    SCNVector3 eulerAngles() const;
    CATransform3D transform() const;

    bool operator==(const SCNQuaternion&) const = default;
};

// Between two values: what moves in space needs one for each kind.
double mixed(double from, double to, double progress);
SCNVector3 mixed(const SCNVector3& from, const SCNVector3& to, double progress);
// The shorter way round.
SCNQuaternion mixed(const SCNQuaternion& from, SCNQuaternion to, double progress);
