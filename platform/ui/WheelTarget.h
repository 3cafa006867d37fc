#pragma once

// A row of choices that rests at its entries only: each notch of a wheel goes one entry on.
class WheelTarget {
public:
    virtual void goOn(int entries) = 0;

protected:
    ~WheelTarget() = default;
};
