#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class CGImage;
class UIImage;

// The thing in a picture that lies under a point, which is given in parts of the size: white on clear ground, `growth`
// larger on each side, as a part of the longer one. Nothing when the point is on the background. On any thread, and
// as slow as `clickedThing`.
Ref<UIImage> tappedSubject(const Ref<CGImage>& picture, CGPoint point, double growth = 0);
// Whether what was found in that part of a picture goes on beyond it.
bool isCutOff(const UIImage& subject, const CGRect& part, CGSize picture);
