#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

class AVURLAsset;
class CALayer;
class UIColor;
struct ClipInstructions;

// What the canvas and exports do alike with the film behind a page.

// For which shadow and mask are stored: the shape of the page, as long as the film that it began with.
CGSize filmSize(double pageRatio, const Ref<AVURLAsset>& film);

// The places of the clips, each in its time, grown by the width on all sides; between two clips only their rims.
Ref<CALayer> clipOutline(const ClipInstructions& clips, const CGRect& page, const UIColor& color, double width);
