#pragma once

#include "platform/graphics/Geometry.h"

#include <algorithm>

// How screens about one photo are arranged in a wide window: a header over the whole width, a panel with the tools at
// the left below it, and the photo.
namespace panelLayout {

constexpr double headerHeight = 54, headerMargin = 16, headerGap = 14, textButtonHeight = 36;
constexpr double gap = 8, width = 300, besidePanel = gap + width + gap;

// Where a photo of that shape lies between `top` and `bottom`: in the middle of the window, and pushed aside only by a
// panel that it would touch. The room is as wide as it can be around that place.
inline CGRect photoRoom(CGSize window, double top, double bottom, double ratio, bool hasPanel) {
    const double left = hasPanel ? besidePanel : gap, right = window.width - gap;
    const double half = std::min(ratio * (bottom - top), right - left) / 2;
    const double middle = std::max(window.width / 2, left + half), reach = std::min(middle - left, right - middle);
    return CGRect::fromEdges(middle - reach, top, middle + reach, std::max(top, bottom));
}

} // namespace panelLayout
