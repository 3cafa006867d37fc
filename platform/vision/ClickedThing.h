#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class CGImage;

// The one thing that lies at a point of a photo, even where it touches others: one of two dogs, one mug of five. The
// point is given in parts of the size. White where it is, with soft edges, and as large as the photo. Nothing on the
// ground, and where no thing is clear. On any thread; takes half a second, and a second or two more where it isn't
// clear at once.
Ref<CGImage> clickedThing(const Ref<CGImage>& photo, CGPoint point);
