#pragma once

#include "platform/foundation/Object.h"

class UIImage;

// What the picture covers, for a mask. That of a small one is larger and has smooth edges: on a large photo, its own
// would be seen as steps.
Ref<UIImage> shapeToCutOut(const Ref<UIImage>& image);
