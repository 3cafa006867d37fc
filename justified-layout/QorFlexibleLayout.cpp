#include "justified-layout/QorFlexibleLayout.h"

#include "platform/ui/columnsFor.h"

#include <algorithm>
#include <cmath>

namespace {

// Rounding must not push the last item of a full row into the next line.
constexpr double slack = 0.999;

double shapeOf(CGSize size) {
    const double shape = size.width / size.height;
    return std::isfinite(shape) && shape > 0 ? shape : 1;
}

} // namespace

JustifiedRows QorFlexibleLayout::justifiedRows(const std::vector<CGSize>& items, double rowWidth, double heightLimit,
                                               double viewHeight) const {
    // A few pictures may be larger, where a row of them is all that fits.
    const double few = isWideRoom(rowWidth) ? std::min(viewHeight / 2, heightLimit) : viewHeight / 2;
    const double limit = std::max(0.0, items.size() < 5 ? few : heightLimit);
    JustifiedRows result;
    std::vector<double> row;
    double shapes = 0;
    const auto sizesOfRow = [&](double height) {
        std::vector<CGSize> sizes;
        for (const double shape : row)
            sizes.push_back({height * shape, height});
        result.sizes.insert(result.sizes.end(), sizes.begin(), sizes.end());
        return sizes;
    };

    for (const CGSize item : items) {
        row.push_back(shapeOf(item));
        shapes += row.back();
        const double height = std::max(0.0, (rowWidth - spacing * double(row.size() - 1)) / shapes);
        if (height > limit) continue;
        result.rows.push_back(sizesOfRow(height * slack));
        row.clear();
        shapes = 0;
    }
    sizesOfRow(limit);
    return result;
}

void QorFlexibleLayout::setSizes(const std::vector<CGSize>& items) {
    displaySizes = justifiedRows(items, maxWidth, maxHeight, 0).sizes;
}
