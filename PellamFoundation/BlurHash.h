#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class QString;
class UIImage;

// The few colours that a BlurHash text stands for, to be seen until the picture is there. More punch makes them stand
// out. Nothing for a text that is none, and for a size without pixels.
Ref<UIImage> decodeBlurHash(const QString& text, CGSize size, float punch = 1);
