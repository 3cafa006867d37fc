#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QImage>

class CGImage;

// Where a photo is half covered by a mask it still shows what was behind its subject. This has the colours of the
// subject there, and is clear everywhere else. `mask` is a picture whose alpha counts; it lies over `part` of the
// photo, which is given in parts of its size.
Ref<CGImage> rimOfSubject(const CGImage& photo, const CGRect& part, const QImage& mask);
