#pragma once

#include "platform/graphics/Geometry.h"

// Blurs and mosaics grow with the picture: at full strength they reach over a thirtieth of its mean side.
inline double strengthInPoints(double strength, const CGRect& extent) {
    return strength * (extent.width() + extent.height()) / 2 / 30 + 0.01;
}
