#pragma once

#include "platform/graphics/UIColor.h"

struct CGRect;

// Squares that stand for what is clear.
const UIColor& checkerboard();

// A rectangle that holds the area and whose squares go on from those of the other one.
CGRect checkerboardAround(const CGRect& other, const CGRect& area);
