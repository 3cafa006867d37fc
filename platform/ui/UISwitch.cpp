#include "platform/ui/UISwitch.h"

#include "platform/ui/ControlLook.h"

using namespace Qt::StringLiterals;

namespace {

constexpr CGSize size{51, 31};
constexpr double knobSize = 27, margin = (size.height - knobSize) / 2;
constexpr double duration = 0.25;

} // namespace

UISwitch::UISwitch()
    : UIControl({{}, size})
    , knob(make<UIView>(CGRect(margin, margin, knobSize, knobSize)))
    , onColor(UIColor::named(u"systemYellow"_s)) {
    layer()->setCornerRadius(size.height / 2);
    knob->layer()->setCornerRadius(knobSize / 2);
    knob->setUserInteractionEnabled(false);
    addSubview(knob);
    show(false);
}

void UISwitch::setOn(bool isOn, bool animated) {
    on_ = isOn;
    if (isShownOn == isOn) return;
    if (animated) {
        animate(duration, [&] { show(isOn); });
    } else {
        show(isOn);
    }
}

void UISwitch::setOnTintColor(const UIColor& color) {
    if (onColor == color) return;
    onColor = color;
    show(isShownOn);
}

void UISwitch::show(bool isOn) {
    isShownOn = isOn;
    setBackgroundColor(isOn ? onColor : UIColor::named(u"systemGray3"_s));
    knob->setBackgroundColor(isOn ? UIColor::named(u"mostlyBlack"_s) : UIColor::white());
    knob->setCenter({isOn ? size.width - size.height / 2 : size.height / 2, size.height / 2});
}

CGSize UISwitch::intrinsicContentSize() const {
    return size;
}

void UISwitch::setFrame(const CGRect& frame) {
    UIControl::setFrame({frame.origin, size});
}

void UISwitch::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
}

bool UISwitch::beginTracking(const UITouch&) {
    isDrawn = false;
    return true;
}

void UISwitch::continueTracking(const UITouch& touch) {
    const bool isRight = touch.locationIn(this).x > size.width / 2;
    isDrawn = isDrawn || std::abs(touch.locationIn(this).x - convertFrom(nullptr, touch.startInWindow()).x) > margin;
    if (isDrawn && isRight != isShownOn) animate(duration, [&] { show(isRight); });
}

void UISwitch::endTracking(const UITouch* touch) {
    if (!touch) return setOn(on_, true);
    if (isDrawn) {
        change(isShownOn);
    } else if (pointInside(touch->locationIn(this))) {
        change(!on_);
    }
}

void UISwitch::activate() {
    change(!on_);
}

void UISwitch::change(bool isOn) {
    if (on_ == isOn) return;
    setOn(isOn, true);
    sendActions(UIControlEvents::valueChanged);
}
