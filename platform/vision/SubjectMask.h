#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class CGImage;

// What a photo is about, as a mask of its size: one byte a pixel, 255 is the subject, edges are soft. Nothing when
// nothing stands out. On any thread; takes about a second, on all cores, and two or three where nothing is clear at
// once.
Ref<CGImage> subjectMask(const Ref<CGImage>& photo);

// Who stands blurred far behind that and is no part of it. Nothing when nobody does.
Ref<CGImage> maskBehindSubject(const Ref<CGImage>& photo);

// Of things that one of these masks shows as one, the one that lies at a point, which is given in parts of the size,
// and stands for itself: one of two dogs. Nothing when all is one thing.
Ref<CGImage> maskOfThingAlone(const Ref<CGImage>& photo, const Ref<CGImage>& things, CGPoint point);

// What `subjectMask` finds, for people only.
Ref<CGImage> personMask(const Ref<CGImage>& photo);

// The photo without what the mask hides. Points that are half covered bear the colours of the subject, not those of
// what was behind it. The mask may have another size.
Ref<CGImage> cutOut(const Ref<CGImage>& photo, const Ref<CGImage>& mask);
