#pragma once

#include "platform/foundation/Object.h"

class CGImage;

// The photo without what somebody has painted over: white in the mask, which may have another size. The place is filled
// from its surroundings in the photo, and nothing else changes. What is clear stays clear. On any thread; uses all
// cores. What is white in `spared` stays, even if it belongs to what goes. Where the photo differs from `original` it
// was filled before: nothing is taken from there.
Ref<CGImage> withoutObject(const Ref<CGImage>& photo, const Ref<CGImage>& mask, const Ref<CGImage>& spared = nullptr,
                           const Ref<CGImage>& original = nullptr);
