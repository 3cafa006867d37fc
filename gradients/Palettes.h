#pragma once

#include "gradients/Gradient.h"

#include <vector>

// The colours that a person is offered, in the order of the pickers.

const std::vector<Gradient>& plainColors();
const std::vector<Gradient>& gradientColors();
// First the plain ones.
const std::vector<Gradient>& allColors();
// For lines around things: greys.
const std::vector<Gradient>& outlineColors();
