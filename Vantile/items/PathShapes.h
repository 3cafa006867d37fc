#pragma once

#include "Vantile/items/PathInfo.h"

#include <span>

// A line to a point, or with both control points a curve.
struct PathSegment {
    CGPoint point;
    std::optional<CGPoint> controlPoint1 = {};
    std::optional<CGPoint> controlPoint2 = {};
};

// All round a shape; the last segment leads to the corner where the first begins. Empty for what is no such shape.
std::span<const PathSegment> outline(PathInfo::PathType type);
// Begins at the first point. Empty for what is no open line.
std::span<const PathSegment> openLine(PathInfo::PathType type);
