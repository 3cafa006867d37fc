#pragma once

#include "platform/graphics/Geometry.h"

// The largest rectangle of that ratio (width / height) inside the box, and the smallest around it. Both are centred in
// a box that begins at (0, 0). Nothing fits a ratio that is no positive number: the result is empty.
CGRect aspectFitRect(const CGRect& box, double ratio);
CGRect aspectFillRect(const CGRect& box, double ratio);
// The same as the first, where the box lies.
CGRect fittedInto(const CGRect& box, double ratio);

inline CGPoint center(const CGRect& rect) {
    return {rect.midX(), rect.midY()};
}
CGRect centered(const CGRect& rect, CGPoint at);
void setCenter(CGRect& rect, CGPoint center);

// Origin and size.
CGRect scaled(const CGRect& rect, double x, double y);
// Whole numbers: the origin rounded up, the size cut. What is not finite becomes 0.
CGRect roundedInward(const CGRect& rect);
// 0 inside.
double distance(const CGRect& rect, CGPoint to);

double scaleX(const CGAffineTransform& transform);
// The upright box around the transformed rectangle, which lies in the plane z = 0. Corners at the eye do not count.
CGRect projectedBoundingRect(const CATransform3D& transform, const CGRect& rect);
