/*
 * Finds the pixels that an image with fractional borders really covers, narrows a wanted area to
 * the nearest of them for reading, and then spreads the outermost pixels over the rest of that
 * area.
 */
#include "platform/filters/Edges.h"

namespace filters {

Area coveredPart(const CGRect& rect) {
    // Rounding noise must not cost a column: a left edge of 0.0004 still gives 0, not 1.
    constexpr double slack = 1e-3;
    const CGRect inside = CGRect::fromEdges(std::ceil(rect.minX() - slack), std::ceil(rect.minY() - slack),
                                            std::floor(rect.maxX() + slack), std::floor(rect.maxY() + slack));
    return inside.size.width > 0 && inside.size.height > 0 ? Area::covering(inside) : Area();
}

Area solidPart(const CGRect& extent) {
    const Area covered = coveredPart(extent);
    return covered.isEmpty() ? Area::covering(extent) : covered;
}

Area nearest(const Area& area, const Area& solid) {
    Area result;
    // Needs a solid part that is not empty, else the bounds cross. With 0…10 solid, an area of
    // 12…15 gives 9…10.
    result.left = std::clamp(area.left, solid.left, solid.right - 1);
    result.top = std::clamp(area.top, solid.top, solid.bottom - 1);
    result.right = std::clamp(area.right, result.left + 1, solid.right);
    result.bottom = std::clamp(area.bottom, result.top + 1, solid.bottom);
    return result;
}

Pixels extended(const Pixels& pixels, const Area& area) {
    const Area& known = pixels.area();
    if (known == area) return pixels.part(area);
    Pixels result = Pixels::like(pixels, area);
    const int width = area.width(), before = std::clamp(known.left - area.left, 0, width),
              after = std::clamp(area.right - known.right, 0, width), between = width - before - after;
    for (int channel = 0; channel < 4; ++channel) {
        for (int y = area.top; y < area.bottom; ++y) {
            const float* from = pixels.row(channel, std::clamp(y, known.top, known.bottom - 1));
            float* to = result.row(channel, y);
            std::fill_n(to, before, from[0]);
            // For an area wholly beside the known pixels nothing is left between, and the start of
            // the copy would lie outside the row.
            if (between > 0) std::copy_n(from + (area.left + before - known.left), between, to + before);
            std::fill_n(to + width - after, after, from[known.width() - 1]);
        }
    }
    return result;
}

} // namespace filters
