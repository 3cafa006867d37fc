#pragma once

#include "gradients/Gradient.h"

class Coder;

// The plate behind a text. As made, it is clear: there is none. Measures are parts of the letters' size.
struct TextBackgroundInfo {
    Gradient color{UIColor::clear()};
    double inset = -0.5;
    double radius = 0.2;

    void fields(Coder& c);
    bool operator==(const TextBackgroundInfo&) const = default;
};
