#pragma once

#include "platform/vision/PatchMatches.h"

namespace patches {

// In the smallest picture: patch after patch, every source tried. Lines that run into the hole go on first, so that
// nothing else takes their place.
Matches firstGuess(Level& level);

} // namespace patches
