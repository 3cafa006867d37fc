/*
 * Lets GoogleTest print geometry as plain numbers when an expectation fails; it finds these
 * overloads by argument type, so they belong in the namespace of those types.
 */
#pragma once

#include "platform/graphics/Geometry.h"
#include "tests/support/precompiled.h"

inline void PrintTo(const CGPoint& point, std::ostream* out) {
    *out << point.x << ' ' << point.y;
}
inline void PrintTo(const CGRect& rect, std::ostream* out) {
    *out << rect.minX() << ' ' << rect.minY() << ' ' << rect.width() << ' ' << rect.height();
}
inline void PrintTo(const UIEdgeInsets& insets, std::ostream* out) {
    *out << insets.top << ' ' << insets.left << ' ' << insets.bottom << ' ' << insets.right;
}
