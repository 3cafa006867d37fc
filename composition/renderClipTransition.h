#pragma once

#include "platform/foundation/Object.h"

class CIImage;
struct CGPoint;
struct CGRect;
enum class ClipTransitionType;

// What is to be seen between two clips, both already in their places on the page. The progress goes from 0 to 1. A page
// that is drawn smaller says how many pixels a point of it has.
Ref<CIImage> renderClipTransition(const Ref<CIImage>& from, const Ref<CIImage>& to, ClipTransitionType type,
                                  double progress, const CGRect& page, double pixels = 1);

// By how many pages both clips slide, to the right and down. Only "push" does so.
CGPoint slideOf(ClipTransitionType type);
