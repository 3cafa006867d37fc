#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class CGImage;

// The clouds as they are `time` seconds after their start. For any thread.
Ref<CGImage> cloudPicture(CGSize size, double scale, double blur, double time);
