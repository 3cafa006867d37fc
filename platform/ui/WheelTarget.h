#pragma once

#include "platform/graphics/Geometry.h"

// A row of choices that rests at its entries only: each notch of a wheel goes one entry on.
class WheelTarget {
public:
    virtual void goOn(int entries) = 0;

protected:
    ~WheelTarget() = default;
};

// A picture that can be enlarged: then a wheel moves it as it moves the contents of a scroll view.
class WheelMovable {
public:
    virtual void moveByWheel(CGPoint way) = 0;

protected:
    ~WheelMovable() = default;
};
