#pragma once

#include "platform/foundation/Object.h"

class CGImage;

// What a photo is about, as a mask of its size: one byte a pixel, 255 is the subject, edges are soft. Nothing when
// nothing stands out. On any thread; takes about a second, on all cores, and two or three where nothing is clear at
// once.
Ref<CGImage> subjectMask(const Ref<CGImage>& photo);

// What `subjectMask` finds, for people only.
Ref<CGImage> personMask(const Ref<CGImage>& photo);

// The photo without what the mask hides. Points that are half covered bear the colours of the subject, not those of
// what was behind it. The mask may have another size.
Ref<CGImage> cutOut(const Ref<CGImage>& photo, const Ref<CGImage>& mask);
