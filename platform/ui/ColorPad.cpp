#include "platform/ui/ColorPad.h"

#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIKey.h"

#include <algorithm>

namespace {

constexpr double thumbSize = 28, ring = 5;
constexpr double fieldRadius = 16;
constexpr double keyStep = 0.02;

} // namespace

ColorPad::ColorPad(bool isStrip)
    : isStrip(isStrip)
    , surface(make<UIView>())
    , across(make<CAGradientLayer>())
    , down(make<CAGradientLayer>())
    , thumb(make<UIView>(CGRect(0, 0, thumbSize, thumbSize))) {
    across->setStartPoint({0, 0.5});
    across->setEndPoint({1, 0.5});
    surface->layer()->addSublayer(across);
    surface->layer()->addSublayer(down);
    surface->setClipsToBounds(true);
    surface->layer()->setBorderWidth(0.5);
    surface->layer()->setBorderColor(UIColor::gray(1, 0.12));
    surface->setUserInteractionEnabled(false);
    addSubview(surface);

    CALayer& disc = *thumb->layer();
    disc.setCornerRadius(thumbSize / 2);
    disc.setBorderWidth(ring);
    disc.setBorderColor(UIColor::white());
    disc.setShadowOpacity(0.35);
    disc.setShadowOffset({0, 1});
    disc.setShadowRadius(2);
    thumb->setUserInteractionEnabled(false);
    addSubview(thumb);
}

void ColorPad::setValue(CGPoint value) {
    place = {std::clamp(value.x, 0.0, 1.0), std::clamp(value.y, 0.0, 1.0)};
    setNeedsLayout();
}

void ColorPad::setColorsAcross(const std::vector<UIColor>& colors) {
    across->setColors(colors);
}

void ColorPad::setColorsDown(const std::vector<UIColor>& colors) {
    down->setColors(colors);
}

CGRect ColorPad::reach() const {
    return isStrip ? bounds().insetBy(thumbSize / 2, 0) : bounds();
}

void ColorPad::layoutSubviews() {
    surface->setFrame(bounds());
    const double radius = isStrip ? bounds().height() / 2 : fieldRadius;
    surface->layer()->setCornerRadius(radius);
    layer()->setCornerRadius(radius);
    const CGRect room = reach();
    thumb->setCenter(
        {room.minX() + place.x * room.width(), isStrip ? room.midY() : room.minY() + place.y * room.height()});
}

bool ColorPad::beginTracking(const UITouch& touch) {
    follow(touch);
    return true;
}

void ColorPad::continueTracking(const UITouch& touch) {
    follow(touch);
}

void ColorPad::follow(const UITouch& touch) {
    const CGRect room = reach();
    const CGPoint at = touch.locationIn(this);
    setValue({(at.x - room.minX()) / room.width(), (at.y - room.minY()) / room.height()});
    sendActions(UIControlEvents::valueChanged);
}

bool ColorPad::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    const double x = key.code == Code::left ? -keyStep : key.code == Code::right ? keyStep : 0;
    const double y = isStrip ? 0 : key.code == Code::up ? -keyStep : key.code == Code::down ? keyStep : 0;
    if (x == 0 && y == 0) return UIControl::keyPressed(key);
    setValue({place.x + x, place.y + y});
    sendActions(UIControlEvents::valueChanged);
    sendActions(UIControlEvents::touchUpInside);
    return true;
}
