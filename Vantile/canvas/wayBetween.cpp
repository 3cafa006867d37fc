#include "Vantile/canvas/wayBetween.h"

#include "platform/ui/UIView.h"

CGAffineTransform wayBetween(const UIView& from, const UIView& to) {
    const auto shown = [&](double x, double y) { return from.convertTo(&to, CGPoint(x, y)); };
    const CGPoint start = shown(0, 0), x = shown(1, 0) - start, y = shown(0, 1) - start;
    return {x.x, x.y, y.x, y.y, start.x, start.y};
}

CATransform3D lookWithin(const UIView& item, const UIView& around) {
    CGAffineTransform way = wayBetween(*item.superview(), around);
    way.tx = way.ty = 0;
    return item.layer()->transform().concatenating(CATransform3D::from(way));
}
