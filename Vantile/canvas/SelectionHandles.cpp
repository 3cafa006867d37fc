/*
 * Puts four discs on the corners of an item and decides, from the distance to the nearest one,
 * whether a point sizes the item, turns it or does neither. surround() places the discs and
 * derives the three reaches from their distances; grip() reads both, and pointInside() follows
 * grip(). Until surround() has run the reaches are 0, so no touch is taken. It has to run again
 * whenever the item or the zoom changes.
 */
#include "Vantile/canvas/SelectionHandles.h"

#include "PellamFoundation/Transforms.h"

#include <algorithm>
#include <numbers>
#include <ranges>

SelectionHandles::SelectionHandles(const Ref<UIGestureRecognizer>& drag) {
    constexpr double diameter = 14;
    discsView->setUserInteractionEnabled(false);
    for (auto& disc : discs) {
        disc = make<UIView>(CGRect(0, 0, diameter, diameter));
        disc->setBackgroundColor(UIColor::white());
        CALayer& layer = *disc->layer();
        layer.setCornerRadius(diameter / 2);
        layer.setShadowColor(UIColor::black());
        layer.setShadowOpacity(0.35);
        layer.setShadowRadius(2);
        layer.setShadowOffset({0, 1});
        discsView->addSubview(disc);
    }
    drag->delegate = this;
    addGestureRecognizer(drag);
}

void SelectionHandles::surround(const UIView& item, double scale, double zoom) {
    constexpr double lineWidth = 4, largestRadius = 12;
    const CGSize size = item.bounds().size;
    const double radius = std::min({size.width / 2, size.height / 2, largestRadius});
    // How far the middle of the line's rounded corner lies inside the square corner, along each
    // side. With radius 12 that is 12 − 10/√2 ≈ 4.93; dividing by scale turns it into the item's
    // own points.
    const double inset = (radius - (radius - lineWidth / 2) / std::numbers::sqrt2) / scale;
    const CGRect bounds = item.bounds().insetBy(inset, inset);
    const std::array corners{CGPoint{bounds.minX(), bounds.minY()}, CGPoint{bounds.maxX(), bounds.minY()},
                             CGPoint{bounds.maxX(), bounds.maxY()}, CGPoint{bounds.minX(), bounds.maxY()}};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        discs[i]->setCenter(convertFrom(&item, corners[i]));
        // Undoes the zoom, so that the discs look equally large at any zoom.
        discs[i]->setTransform(CGAffineTransform::scale(1 / zoom, 1 / zoom));
    }
    // Most of a small item is left for moving it.
    constexpr double ring = 24;
    const double shorterSide = zoom * std::min(distance(discs[0]->center(), discs[1]->center()),
                                               distance(discs[1]->center(), discs[2]->center()));
    const double disc = std::clamp(shorterSide / 4, 10.0, 22.0);
    discReach = disc / zoom;
    ringReach = (disc + ring) / zoom;
    // At a shorter side of 60, disc is 15 and this is 20, against 39 outside. At 24, both are 10,
    // so nothing within the item turns it.
    innerRingReach = std::clamp(shorterSide / 3, disc, disc + ring) / zoom;
}

void SelectionHandles::setHidden(bool isHidden) {
    UIView::setHidden(isHidden);
    discsView->setHidden(isHidden);
}

SelectionHandles::Grip SelectionHandles::grip(CGPoint point) const {
    const auto way = [&](const auto& disc) { return distance(disc->center(), point); };
    const double nearest = std::ranges::min(discs | std::views::transform(way));
    if (nearest < discReach) return Grip::size;
    return nearest < (isWithinItem(point) ? innerRingReach : ringReach) ? Grip::turn : Grip::none;
}

// The discs go around it.
bool SelectionHandles::isWithinItem(CGPoint point) const {
    // Counts the edges that have the point on one side. All or none means within, so the corners
    // may run either way round, as in a mirrored item.
    int left = 0;
    for (std::size_t i = 0; i < discs.size(); ++i) {
        const CGPoint corner = discs[i]->center(), edge = discs[(i + 1) % discs.size()]->center() - corner;
        const CGPoint way = point - corner;
        left += edge.x * way.y > edge.y * way.x;
    }
    return left == 0 || left == int(discs.size());
}
