#pragma once

#include "Vantile/toolbars/base/SmallToolbarType.h"

#include <vector>

// On a wide screen each tool has a place of its own in the strip, whatever is chosen, so that the hand learns it once.
inline constexpr int stripPlaceCount = 21;
// As wide as they get in that room, down to what a word needs.
double stripPlaceWidth(double room);
// Where the actions stand. What has no place of its own fills those that are left between the others; without a
// selection nearly everything does.
std::vector<int> stripPlaces(const std::vector<SmallToolbarType::Kind>& actions, bool isForSelection);
