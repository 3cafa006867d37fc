#pragma once

#include "platform/graphics/Geometry.h"

#include <algorithm>
#include <cmath>

namespace filters {

// Whole pixels; right and bottom are the first ones beyond.
struct Area {
    int left = 0, top = 0, right = 0, bottom = 0;

    // Every pixel that the rectangle touches by more than a rounding error. What is endless ends far outside of all
    // pictures, with room for steps that look further.
    static Area covering(const CGRect& rect) {
        if (rect.isNull()) return {};
        constexpr double furthest = 1 << 26, slack = 1e-3;
        // Written so that what is no number lies far outside too.
        const auto whole = [](double edge) { return int(edge < furthest ? std::max(edge, -furthest) : furthest); };
        return {whole(std::floor(rect.minX() + slack)), whole(std::floor(rect.minY() + slack)),
                whole(std::ceil(rect.maxX() - slack)), whole(std::ceil(rect.maxY() - slack))};
    }

    int width() const { return right - left; }
    int height() const { return bottom - top; }
    bool isEmpty() const { return right <= left || bottom <= top; }
    bool contains(const Area& other) const { return other.isEmpty() || intersection(other) == other; }

    Area intersection(const Area& other) const {
        const Area shared{std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                          std::min(bottom, other.bottom)};
        return shared.isEmpty() ? Area() : shared;
    }
    Area union_(const Area& other) const {
        if (isEmpty()) return other;
        if (other.isEmpty()) return *this;
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                std::max(bottom, other.bottom)};
    }
    Area grownBy(int dx, int dy) const { return {left - dx, top - dy, right + dx, bottom + dy}; }
    Area movedBy(int dx, int dy) const { return {left + dx, top + dy, right + dx, bottom + dy}; }

    bool operator==(const Area&) const = default;
};

} // namespace filters
