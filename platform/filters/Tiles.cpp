/*
 * Splits an area into tiles and hands them out to run in parallel; tiles do not overlap, so each
 * call may write its own part of a shared result.
 */
#include "platform/filters/Tiles.h"

#include "platform/foundation/inParallel.h"

namespace filters {

void inTiles(const Area& area, int tileWidth, int tileHeight, const std::function<void(const Area&)>& work) {
    if (area.isEmpty()) return;
    // Rounded up: a width of 300 gives three tiles of 128, the last cut to 44.
    const int columns = (area.width() + tileWidth - 1) / tileWidth,
              rows = (area.height() + tileHeight - 1) / tileHeight;
    inParallel(columns * rows, [&](int number) {
        const int left = area.left + number % columns * tileWidth, top = area.top + number / columns * tileHeight;
        work(Area{left, top, left + tileWidth, top + tileHeight}.intersection(area));
    });
}

} // namespace filters
