#pragma once

#include "gradients/Gradient.h"

#include <vector>

// Those that every small palette offers.
const std::vector<Gradient>& plainColors();
