#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class CIImage;

// What brings one rectangle to the place of another.
CGAffineTransform stretchTransform(const CGRect& from, const CGRect& to);
// As large as fits, in the middle. Both sides are whole numbers when those of the target are.
CGAffineTransform aspectFitTransform(const CGRect& from, const CGRect& to);
// As small as covers it, in the middle.
CGAffineTransform aspectFillTransform(const CGRect& from, const CGRect& to);

// `transform` around the middle of the rectangle.
CGAffineTransform around(const CGRect& rect, const CGAffineTransform& transform);

// Alpha is multiplied, colours stay.
Ref<CIImage> applyingAlpha(const Ref<CIImage>& image, double alpha);
