#pragma once

#include "platform/graphics/UIColor.h"

#include <vector>

struct CGGradient {
    std::vector<UIColor> colors;
    // One for each colour, rising within 0…1; none = evenly spread.
    std::vector<double> locations = {};
};
