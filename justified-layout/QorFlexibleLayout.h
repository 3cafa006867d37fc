#pragma once

#include "platform/graphics/Geometry.h"

#include <vector>

struct JustifiedRows {
    // Of all items, in their order.
    std::vector<CGSize> sizes;
    // Only of the items in full rows.
    std::vector<std::vector<CGSize>> rows;
};

// Gives pictures of any shape a common height in each row, so that the row fills its width.
class QorFlexibleLayout {
public:
    double spacing = 10;

    // A row is closed as soon as it is no higher than the limit; for fewer than five items that is half the view. What
    // is left over at the end stands as high as the limit. Items without a shape of their own are squares.
    JustifiedRows justifiedRows(const std::vector<CGSize>& items, double rowWidth, double heightLimit,
                                double viewHeight) const;

    // For `setSizes`.
    double maxWidth = 0;
    double maxHeight = 300;
    const std::vector<CGSize>& sizes() const { return displaySizes; }
    // Takes natural sizes and keeps those for display.
    void setSizes(const std::vector<CGSize>& items);

private:
    std::vector<CGSize> displaySizes;
};
