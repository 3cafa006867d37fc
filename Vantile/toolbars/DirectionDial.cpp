/*
 * Turns a drag or the arrow keys into an offset in points and draws that offset as a thumb in a
 * round dial. Both kinds of input end in `setValue`, which stores the offset and moves the thumb
 * but sends no event; its callers in the dial send those. `follow` converts a finger's place to an
 * offset and `placeThumb` converts back, 58 points on the dial standing for an offset of 30.
 */
#include "Vantile/toolbars/DirectionDial.h"

#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIKey.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double thumbSize = 28, ringWidth = 5, reach = DirectionDial::side / 2 - thumbSize / 2;

} // namespace

DirectionDial::DirectionDial()
    : UIControl({0, 0, side, side})
    , thumb(make<UIView>(CGRect(0, 0, thumbSize, thumbSize))) {
    layer()->setCornerRadius(side / 2);
    setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    thumb->setUserInteractionEnabled(false);
    thumb->layer()->setCornerRadius(thumbSize / 2);
    thumb->layer()->setBorderWidth(ringWidth);
    thumb->layer()->setBorderColor(UIColor::white());
    addSubview(thumb);
    setAccessibilityLabel(localized("shadow.direction"));
}

void DirectionDial::setValue(CGSize value) {
    direction = value;
    placeThumb();
}

QString DirectionDial::accessibilityValue() const {
    return format(localized("shadow.direction_value"),
                  {QString::number(std::lround(direction.width)), QString::number(std::lround(direction.height))});
}

bool DirectionDial::keyPressed(const UIKey& key) {
    using enum UIKey::Code;
    const double way = key.shift ? 5 : 1;
    const CGSize step{key.code == left    ? -way
                      : key.code == right ? way
                                          : 0,
                      key.code == up     ? -way
                      : key.code == down ? way
                                         : 0};
    if (!isFirstResponder() || !isEnabled() || (step.width == 0 && step.height == 0)) return UIControl::keyPressed(key);
    // Each axis is held by itself, so keys can reach (30, 30), while a drag stays within a circle
    // of radius 30. From 28, Shift with the right arrow makes 33, which becomes 30.
    const auto held = [](double value) { return std::clamp(value, -farthest, farthest); };
    setValue({held(direction.width + step.width), held(direction.height + step.height)});
    sendActions(UIControlEvents::valueChanged);
    // A key press is a whole edit, so its end follows at once.
    sendActions(UIControlEvents::editingDidEnd);
    return true;
}

void DirectionDial::placeThumb() {
    // What was drawn farther on the page lies at the edge.
    const double length = std::hypot(direction.width, direction.height);
    // The larger of the two also keeps a zero offset from dividing by zero. For (30, 30) the
    // length is 42.4, so the thumb lies 41 points off the middle each way, on the edge;
    // `direction` itself stays as it was set.
    const double scale = reach / std::max(length, farthest);
    thumb->setCenter({side / 2 + direction.width * scale, side / 2 + direction.height * scale});
}

bool DirectionDial::beginTracking(const UITouch& touch) {
    // Must be kept before `follow` overwrites it, since a drag that is given up goes back to it.
    former = direction;
    follow(touch);
    return true;
}

void DirectionDial::continueTracking(const UITouch& touch) {
    follow(touch);
}

void DirectionDial::endTracking(const UITouch* touch) {
    // Without a touch the drag was given up. Listeners have already taken the values sent on the
    // way, so they are sent the former one too.
    if (!touch) {
        setValue(former);
        sendActions(UIControlEvents::valueChanged);
    }
    sendActions(UIControlEvents::editingDidEnd);
}

void DirectionDial::follow(const UITouch& touch) {
    const CGPoint finger = touch.locationIn(this);
    const double x = finger.x - side / 2, y = finger.y - side / 2;
    // A finger 29 points right of the middle gives 15. At 116 points it is beyond `reach`, and the
    // offset stays 30 in the same direction.
    const double scale = farthest / std::max(std::hypot(x, y), reach);
    setValue({x * scale, y * scale});
    sendActions(UIControlEvents::valueChanged);
}
