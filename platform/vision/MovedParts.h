#pragma once

#include "platform/vision/PatchMatches.h"

namespace patches {

// Fills the hole with a few whole parts of the picture, moved there and cut where they fit together: so lines go on
// straight, and what repeats keeps its rhythm. `trust` says how much the expected colours count.
Matches movedParts(Level& level, float trust);

} // namespace patches
