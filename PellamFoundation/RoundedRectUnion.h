#pragma once

#include "platform/graphics/CGPath.h"

// The outline of all the rectangles together, its corners rounded, inner ones too: the plate behind lines of text.
// Groups that lie apart are outlines of their own, and holes stay open.
CGPath roundedRectUnionPath(const std::vector<CGRect>& rects, double cornerRadius);
