#pragma once

#include "platform/filters/Area.h"

#include <functional>

namespace filters {

// Cuts the area into tiles, on a grid that begins at its corner, and calls `work` for them on all cores.
void inTiles(const Area& area, int tileWidth, int tileHeight, const std::function<void(const Area&)>& work);

} // namespace filters
