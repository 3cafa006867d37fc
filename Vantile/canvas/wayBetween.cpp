/*
 * Finds the transform between two views or layers by converting the origin and one step along each
 * axis, which is enough for an affine map.
 */
#include "Vantile/canvas/wayBetween.h"

#include "platform/ui/UIView.h"

static CGAffineTransform transformOf(const std::function<CGPoint(CGPoint)>& shown) {
    const CGPoint start = shown({}), x = shown({1, 0}) - start, y = shown({0, 1}) - start;
    return {x.x, x.y, y.x, y.y, start.x, start.y};
}

CGAffineTransform wayBetween(const UIView& from, const UIView& to) {
    return transformOf([&](CGPoint point) { return from.convertTo(&to, point); });
}

CGAffineTransform wayBetween(const CALayer& from, const CALayer& to) {
    return transformOf([&](CGPoint point) { return from.convertPoint(point, to); });
}

CATransform3D lookWithin(const UIView& item, const UIView& around) {
    CGAffineTransform way = wayBetween(*item.superview(), around);
    // Only turn and size are wanted, so the shift goes. The item must have a superview.
    way.tx = way.ty = 0;
    return item.layer()->transform().concatenating(CATransform3D::from(way));
}
