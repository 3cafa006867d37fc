#include "Vantile/canvas/SelectionHandles.h"

#include "PellamFoundation/Transforms.h"

#include <algorithm>
#include <numbers>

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
    addGestureRecognizer(drag);
}

void SelectionHandles::surround(const UIView& item, double zoom) {
    constexpr double lineWidth = 4, largestRadius = 12;
    const CGSize size = item.bounds().size;
    const double radius = std::min({size.width / 2, size.height / 2, largestRadius});
    const double inset =
        (radius - (radius - lineWidth / 2) / std::numbers::sqrt2) / decomposed(item.layer()->transform()).scale[0];
    const CGRect bounds = item.bounds().insetBy(inset, inset);
    const std::array corners{CGPoint{bounds.minX(), bounds.minY()}, CGPoint{bounds.maxX(), bounds.minY()},
                             CGPoint{bounds.maxX(), bounds.maxY()}, CGPoint{bounds.minX(), bounds.maxY()}};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        discs[i]->setCenter(convertFrom(&item, corners[i]));
        discs[i]->setTransform(CGAffineTransform::scale(1 / zoom, 1 / zoom));
    }
    // Most of a small item is left for moving it.
    const double shorterSide =
        std::min(distance(discs[0]->center(), discs[1]->center()), distance(discs[1]->center(), discs[2]->center()));
    reach = std::clamp(shorterSide * zoom / 4, 10.0, 22.0) / zoom;
}

void SelectionHandles::setHidden(bool isHidden) {
    UIView::setHidden(isHidden);
    discsView->setHidden(isHidden);
}

bool SelectionHandles::pointInside(CGPoint point) const {
    return std::ranges::any_of(discs, [&](const auto& disc) { return distance(disc->center(), point) < reach; });
}
