#pragma once

#include "Vantile/collage/CollageCanvasView.h"

class QUrl;

// The clip in four cells, as a person sees them: rectangles, or slanted ones that need a mask.
Ref<CollageCanvasView> filmCollage(const QUrl& clip, bool isSlanted);
