#pragma once

#include "platform/foundation/Object.h"

class CGImage;

// The photo without what somebody has painted over: white in the mask, which may have another size. The place is filled
// from the rest of the photo, so that should show about as much around the thing on each side as the thing is wide. On
// any thread; uses all cores.
Ref<CGImage> withoutObject(const Ref<CGImage>& photo, const Ref<CGImage>& mask);
