#pragma once

#include "platform/filters/Area.h"

#include <functional>

namespace filters {

// Calls work(0) … work(count - 1) on all cores and returns when all are done. The caller works too, so it also ends
// when no other thread is free.
void inParallel(int count, const std::function<void(int)>& work);

// Cuts the area into tiles, on a grid that begins at its corner.
void inTiles(const Area& area, int tileWidth, int tileHeight, const std::function<void(const Area&)>& work);

} // namespace filters
