#pragma once

#include "PhotoEditorKit/CropOverlayView.h"

// Where the frame of a crop may lie: within a room, whose middle it looks for.

CGRect largestCropBox(const CGRect& room, double ratio);
// A quarter to the left together with the room, and smaller if it has to be.
CGRect turnedCropBox(const CGRect& room, const CGRect& box);
// The box after a finger has moved some of its edges; the others stay. `ratio` is that which the box keeps, if any.
CGRect resizedCropBox(const CGRect& room, const CGRect& box, const CropOverlayView::Handle& handle, CGPoint way,
                      std::optional<double> ratio);
