#include "Vantile/toolbars/DirectionDial.h"

#include <cmath>

namespace {

constexpr double thumbSize = 28, ringWidth = 5, reach = DirectionDial::side / 2 - thumbSize / 2;

} // namespace

DirectionDial::DirectionDial()
    : UIControl({0, 0, side, side})
    , thumb(make<UIView>(CGRect(0, 0, thumbSize, thumbSize))) {
    layer()->setCornerRadius(side / 2);
    setBackgroundColor(UIColor::named(QStringLiteral("toolbarItemBackgroundColor")));
    thumb->setUserInteractionEnabled(false);
    thumb->layer()->setCornerRadius(thumbSize / 2);
    thumb->layer()->setBorderWidth(ringWidth);
    thumb->layer()->setBorderColor(UIColor::white());
    addSubview(thumb);
    setAccessibilityLabel(QStringLiteral("direction"));
}

void DirectionDial::setValue(CGSize value) {
    direction = value;
    placeThumb();
}

void DirectionDial::placeThumb() {
    // What was drawn farther on the page lies at the edge.
    const double length = std::hypot(direction.width, direction.height);
    const double scale = reach / std::max(length, farthest);
    thumb->setCenter({side / 2 + direction.width * scale, side / 2 + direction.height * scale});
}

bool DirectionDial::beginTracking(const UITouch& touch) {
    follow(touch);
    return true;
}

void DirectionDial::continueTracking(const UITouch& touch) {
    follow(touch);
}

void DirectionDial::endTracking(const UITouch*) {
    sendActions(UIControlEvents::editingDidEnd);
}

void DirectionDial::follow(const UITouch& touch) {
    const CGPoint finger = touch.locationIn(this);
    const double x = finger.x - side / 2, y = finger.y - side / 2;
    const double scale = farthest / std::max(std::hypot(x, y), reach);
    setValue({x * scale, y * scale});
    sendActions(UIControlEvents::valueChanged);
}
