/*
 * Makes the checkered fill once, on first use, from a picture drawn over the background colour,
 * and lines rectangles up with its squares.
 */
#include "MaskableView/checkerboard.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// After so many points the squares repeat.
constexpr double period = 24;

} // namespace

const UIColor& checkerboard() {
    static const UIColor color = [] {
        const auto tile = UIImage::named(u"checkboardEdit"_s);
        const CGRect area{{}, tile->size()};
        return UIColor::pattern(UIGraphicsImageRenderer(area.size).image([&](CGContext& context) {
            context.fill(area, UIColor::named(u"fontBackground"_s));
            tile->draw(context, area);
        }));
    }();
    return color;
}

CGRect checkerboardAround(const CGRect& other, const CGRect& area) {
    // Goes from `from` towards `to` in whole periods: 10 and 100 give 10 + floor(90 / 24) * 24 =
    // 82. Floor also rounds down when `to` is the smaller one, so the result never starts behind
    // the area.
    const auto before = [](double from, double to) { return from + std::floor((to - from) / period) * period; };
    const double left = before(other.minX(), area.minX()), top = before(other.minY(), area.minY());
    return {left, top, area.maxX() - left, area.maxY() - top};
}
