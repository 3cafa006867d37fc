#pragma once

#include "platform/filters/Area.h"
#include "platform/graphics/Pixel.h"

#include <cstddef>

namespace filters {

// A part of a bitmap that is being painted.
struct Canvas {
    Area area;
    // Of the top left corner.
    Pixel* pixels;
    std::ptrdiff_t rowStep;

    Pixel* row(int y) const { return pixels + (y - area.top) * rowStep; }
    int width() const { return area.width(); }

    Canvas part(const Area& wanted) const {
        const Area shared = area.intersection(wanted);
        return shared.isEmpty() ? Canvas{{}, pixels, rowStep}
                                : Canvas{shared, row(shared.top) + (shared.left - area.left), rowStep};
    }
    // For whoever counts from elsewhere.
    Canvas movedBy(int dx, int dy) const { return {area.movedBy(dx, dy), pixels, rowStep}; }
};

} // namespace filters
