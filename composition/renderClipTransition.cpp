/*
 * Draws one moment of the change between two clips as a single picture. The progress is limited to
 * 0 to 1 and smoothed, then the type picks a branch that slides, scales, masks or cuts the two
 * pictures with the small helpers, or hands them to a ready filter. Whatever comes out is cut to
 * the page at the end. Nothing is kept between calls, so the same arguments describe the same
 * picture. Heights are counted downwards here, which makes minY the upper edge of the page.
 */
#include "composition/renderClipTransition.h"

#include "composition/ClipTransitionType.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/Compositing.h"
#include "platform/filters/Generators.h"
#include "platform/filters/Mosaics.h"
#include "platform/filters/Transitions.h"
#include "platform/graphics/UIColor.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace filters;

namespace {

constexpr double pi = std::numbers::pi;

// The pictures move by whole pixels, which spares all work on these.
Ref<CIImage> pushed(const Ref<CIImage>& from, const Ref<CIImage>& to, const CGRect& page, CGPoint way, double eased) {
    // Each of the two is -1, 0 or 1, and a push has just one that is not 0.
    const auto& [x, y] = way;
    const double across = std::round(eased * x * page.width()), down = std::round(eased * y * page.height());
    const auto leaving = from->transformed(CGAffineTransform::translation(across, down));
    // One page behind the leaving picture, so that the two meet without a gap. To the left on a
    // page 1000 wide, at an eased 0.25, the old picture stands at -250 and the new one at -250 +
    // 1000 = 750.
    const auto entering =
        to->transformed(CGAffineTransform::translation(across - x * page.width(), down - y * page.height()));
    return entering->composited(leaving);
}

// Scales around the middle of the page: x goes to scale * x + x - x * scale, which is x again for
// the middle. At 1.4 on a page 1000 wide the shift is 500 - 700 = -200. What grows past the page
// is cut off.
Ref<CIImage> zoomed(const Ref<CIImage>& image, double scale, const CGRect& page) {
    const double x = page.midX(), y = page.midY();
    return image->transformed({scale, 0, 0, scale, x - x * scale, y - y * scale})->cropped(page);
}

// A wipe with a soft edge: `along` travels from the side where the new picture enters to the other.
Ref<CIImage> softWipe(const Ref<CIImage>& from, const Ref<CIImage>& to, ClipTransitionType type, double eased,
                      const CGRect& page) {
    const bool isSideways = type == ClipTransitionType::fadeLeft || type == ClipTransitionType::fadeRight;
    // The edge is soft over twice this half, six tenths of the way.
    const double length = isSideways ? page.width() : page.height(), half = 0.3 * length;
    // Starts and ends outside of the page, so that no part of the soft edge shows at either end.
    // For a length of 1000 the middle runs from -300 to 1300: the edge covers -600 to 0 at first,
    // 200 to 800 halfway and 1000 to 1600 at last.
    const double middle = eased * (length + 2 * half) - half;
    const auto point = [&](double along) -> CGPoint {
        switch (type) {
        case ClipTransitionType::fadeLeft:
            return {page.maxX() - along, page.midY()};
        case ClipTransitionType::fadeRight:
            return {page.minX() + along, page.midY()};
        case ClipTransitionType::fadeUp:
            return {page.midX(), page.maxY() - along};
        // Only the four fades come here, so this is fadeDown.
        default:
            return {page.midX(), page.minY() + along};
        }
    };
    // White lets the new picture through and black keeps the old one, hence white on the side that
    // the edge has already passed.
    const auto mask =
        smoothLinearGradient(point(middle - half), point(middle + half), UIColor::white(), UIColor::black());
    return blendWithMask(to, from, mask->cropped(page));
}

// What of the new picture has been uncovered.
CGRect revealRect(ClipTransitionType type, double eased, const CGRect& page) {
    // Grows from nothing to the whole page. With an eased 0.4 on a page 1000 wide, openHorizontal
    // uncovers 400 from 300 on, swipeLeft 400 from 600 on.
    const double width = eased * page.width(), height = eased * page.height();
    switch (type) {
    case ClipTransitionType::openHorizontal:
        return {page.midX() - width / 2, page.minY(), width, page.height()};
    case ClipTransitionType::openVertical:
        return {page.minX(), page.midY() - height / 2, page.width(), height};
    case ClipTransitionType::swipeLeft:
    case ClipTransitionType::lineLeft:
        return {page.maxX() - width, page.minY(), width, page.height()};
    case ClipTransitionType::swipeRight:
    case ClipTransitionType::lineRight:
        return {page.minX(), page.minY(), width, page.height()};
    case ClipTransitionType::swipeUp:
    case ClipTransitionType::lineUp:
        return {page.minX(), page.maxY() - height, page.width(), height};
    // Stands for swipeDown and lineDown, which uncover from the upper edge.
    default:
        return {page.minX(), page.minY(), page.width(), height};
    }
}

// At the very start the part has no width or no height, and the old picture is returned as it is.
Ref<CIImage> revealed(const Ref<CIImage>& from, const Ref<CIImage>& to, const CGRect& part) {
    return part.isEmpty() ? from : to->cropped(part)->composited(from);
}

// On the moving edge of what has been uncovered.
CGRect edgeLineRect(ClipTransitionType type, const CGRect& uncovered, const CGRect& page, double pixels) {
    // 0.8 percent of the shorter side, but at least 3 points of the page: 8.64 for 1080, and 3
    // rather than 2.4 for 300.
    const double thickness = std::max(std::min(page.width(), page.height()) * 0.008, 3 * pixels);
    // Half of the line lies on either side of the edge and hides the seam.
    const auto upright = [&](double x) { return CGRect(x - thickness / 2, page.minY(), thickness, page.height()); };
    const auto level = [&](double y) { return CGRect(page.minX(), y - thickness / 2, page.width(), thickness); };
    switch (type) {
    case ClipTransitionType::lineLeft:
        return upright(uncovered.minX());
    case ClipTransitionType::lineRight:
        return upright(uncovered.maxX());
    case ClipTransitionType::lineUp:
        return level(uncovered.minY());
    default:
        return level(uncovered.maxY());
    }
}

// The rim fades over two pixels, one on each side of the radius, which keeps it from looking
// jagged. The inner radius stops at 0 when the circle is smaller than that.
Ref<CIImage> circleMask(double radius, const CGRect& page) {
    return radialGradient({page.midX(), page.midY()}, std::max(radius - 1, 0.0), radius + 1, UIColor::white(),
                          UIColor::black())
        ->cropped(page);
}

Ref<CIImage> pageCurl(const Ref<CIImage>& from, const Ref<CIImage>& to, const CGRect& page, double pixels, double angle,
                      double progress) {
    // 12 percent of the shorter side: 129.6 for 1080, while 500 would give 60 and is raised to 80.
    const double radius = std::max(std::min(page.width(), page.height()) * 0.12, 80 * pixels);
    // The darkened copy of the old picture is the back of the sheet. Three halves of a stop less
    // leave about 35 percent of the light.
    return pageCurlTransition(from, to, exposureAdjust(from, -1.5), page, angle, radius, progress);
}

// The mask is an even grey turned into dots: the lighter the grey, the more of it is white, and
// the more of the new picture is seen. About 14 dots fit across, fewer on a page narrower than 336
// at full size.
Ref<CIImage> dotted(const Ref<CIImage>& from, const Ref<CIImage>& to, const CGRect& page, double pixels, double eased) {
    const auto gray = make<CIImage>(UIColor::gray(eased))->cropped(page);
    const auto dots = dotScreen(gray, {page.midX(), page.midY()}, std::max(page.width() / 14, 24 * pixels), 0, 0.7);
    return blendWithMask(to, from, dots->cropped(page));
}

} // namespace

// The eased progress starts and ends gently: 0.25 becomes 0.0625 * 2.5 = 0.15625, and 0.5 stays.
// Movements and masks made here follow it, while the ready transitions get the even progress.
Ref<CIImage> renderClipTransition(const Ref<CIImage>& from, const Ref<CIImage>& to, ClipTransitionType type,
                                  double progress, const CGRect& page, double pixels) {
    // What is no number counts as the beginning.
    const double p = progress > 0 ? std::min(progress, 1.0) : 0, eased = p * p * (3 - 2 * p);
    const CGPoint center{page.midX(), page.midY()};
    // Half the diagonal, the radius at which a circle around the middle meets the corners: 500 for
    // 800 by 600.
    const double reach = std::hypot(page.width(), page.height()) / 2;

    const auto picture = [&]() -> Ref<CIImage> {
        switch (type) {
        case ClipTransitionType::none:
            return to;
        case ClipTransitionType::dissolve:
            return dissolveTransition(from, to, p);
        case ClipTransitionType::pushLeft:
        case ClipTransitionType::pushRight:
        case ClipTransitionType::pushUp:
        case ClipTransitionType::pushDown:
            return pushed(from, to, page, slideOf(type), eased);
        case ClipTransitionType::zoomIn:
            return dissolveTransition(zoomed(from, 1 + 0.8 * eased, page), to, p);
        case ClipTransitionType::zoomOut:
            // The mirror of zoomIn: here the new picture shrinks from 1.8 to its own size.
            return dissolveTransition(from, zoomed(to, 1.8 - 0.8 * eased, page), p);
        case ClipTransitionType::fadeLeft:
        case ClipTransitionType::fadeRight:
        case ClipTransitionType::fadeUp:
        case ClipTransitionType::fadeDown:
            return softWipe(from, to, type, eased, page);
        case ClipTransitionType::openHorizontal:
        case ClipTransitionType::openVertical:
        case ClipTransitionType::swipeLeft:
        case ClipTransitionType::swipeRight:
        case ClipTransitionType::swipeUp:
        case ClipTransitionType::swipeDown:
            return revealed(from, to, revealRect(type, eased, page));
        case ClipTransitionType::circleIn:
            return blendWithMask(to, from, circleMask(eased * reach, page));
        case ClipTransitionType::circleOut:
            // The pictures change places, so the old one stays inside a circle that closes.
            return blendWithMask(from, to, circleMask((1 - eased) * reach, page));
        case ClipTransitionType::lineLeft:
        case ClipTransitionType::lineRight:
        case ClipTransitionType::lineUp:
        case ClipTransitionType::lineDown: {
            const CGRect uncovered = revealRect(type, eased, page);
            const Ref<CIImage> below = revealed(from, to, uncovered);
            // At both ends the edge lies on the border or has left the page, and a line there
            // would spoil a frame that should show one clip alone.
            if (!(0.001 < p && p < 0.999)) return below;
            const auto white = make<CIImage>(UIColor::white());
            return white->cropped(edgeLineRect(type, uncovered, page, pixels))->composited(below);
        }
        // The page is lifted at its lower corner and ends up level. Angles turn clockwise.
        case ClipTransitionType::pageLeft:
            // From -135 to -180 degrees, while pageRight goes from -45 to 0.
            return pageCurl(from, to, page, pixels, -(0.75 + 0.25 * eased) * pi, p);
        case ClipTransitionType::pageRight:
            return pageCurl(from, to, page, pixels, -(1 - eased) * pi / 4, p);
        case ClipTransitionType::ripple:
            return rippleTransition(from, to, center, page, 100 * pixels, 50 * pixels, p);
        case ClipTransitionType::polkaDot:
            return dotted(from, to, page, pixels, eased);
        case ClipTransitionType::stripes:
            return barsSwipeTransition(from, to, -pi / 2, std::max(page.width() / 10, 40 * pixels), 60 * pixels, p);
        case ClipTransitionType::flash:
            return flashTransition(from, to, center, page, UIColor::white(), p);
        }
        // Reached only by a value that is none of the cases. A new type needs its own case above,
        // or it shows the new clip at once.
        return to;
    };
    // Slid pictures reach beyond the page, and whoever draws this expects nothing outside.
    return picture()->cropped(page);
}

// Also used by the push itself, so a change of sign here turns the drawn movement too. Other types
// give 0, 0: their clips stay in place.
CGPoint slideOf(ClipTransitionType type) {
    switch (type) {
    case ClipTransitionType::pushLeft:
        return {-1, 0};
    case ClipTransitionType::pushRight:
        return {1, 0};
    case ClipTransitionType::pushUp:
        return {0, -1};
    case ClipTransitionType::pushDown:
        return {0, 1};
    default:
        return {};
    }
}
