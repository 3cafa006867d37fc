#include "platform/ui/UISlider.h"

#include "platform/ui/ControlLook.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/UIKey.h"

#include <algorithm>

namespace {

constexpr double trackHeight = 6, thumbSize = 24, ringWidth = 3;
constexpr double keySteps = 20;
constexpr double duration = 0.25;

Ref<UIView> part(const UIColor& color, double height) {
    const auto view = make<UIView>(CGRect(0, 0, height, height));
    view->setBackgroundColor(color);
    view->layer()->setCornerRadius(height / 2);
    view->setUserInteractionEnabled(false);
    return view;
}

} // namespace

UISlider::UISlider(const CGRect& frame)
    : UIControl(frame)
    , highTrack(part(UIColor::gray(0x61 / 255.0), trackHeight))
    , lowTrack(part(UIColor::gray(0x61 / 255.0), trackHeight))
    , thumb(part(UIColor::gray(0x61 / 255.0), thumbSize)) {
    thumb->layer()->setBorderWidth(ringWidth);
    thumb->layer()->setBorderColor(UIColor::white());
    for (const auto& view : {highTrack, lowTrack, thumb})
        addSubview(view);
}

void UISlider::setValue(double value, bool animated) {
    value = std::clamp(value, lowest, std::max(lowest, highest));
    if (current == value) return;
    current = value;
    if (animated) {
        animate(duration, [&] { place(); });
    } else {
        place();
    }
}

void UISlider::setMinimumValue(double value) {
    if (lowest == value) return;
    lowest = value;
    setValue(current);
    place();
}

void UISlider::setMaximumValue(double value) {
    if (highest == value) return;
    highest = value;
    setValue(current);
    place();
}

CGSize UISlider::intrinsicContentSize() const {
    return {noIntrinsicMetric, thumbSize};
}

void UISlider::layoutSubviews() {
    place();
}

void UISlider::place() {
    const CGRect& own = bounds();
    const double part = highest > lowest ? (current - lowest) / (highest - lowest) : 0;
    const CGPoint middle{own.minX() + thumbSize / 2 + std::max(own.width() - thumbSize, 0.0) * part, own.midY()};
    const double top = own.midY() - trackHeight / 2;
    highTrack->setFrame({own.minX(), top, own.width(), trackHeight});
    lowTrack->setFrame({own.minX(), top, middle.x - own.minX(), trackHeight});
    thumb->setCenter(middle);
}

void UISlider::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
}

std::unique_ptr<FocusRing> UISlider::makeFocusRing() const {
    return std::make_unique<FocusRing>(*thumb, thumbSize / 2);
}

bool UISlider::beginTracking(const UITouch& touch) {
    const double way = thumb->center().x - touch.locationIn(this).x;
    // Beside the thumb the finger calls it.
    const bool isOnThumb = std::abs(way) <= thumbSize / 2;
    grip = isOnThumb ? way : 0;
    if (!isOnThumb) continueTracking(touch);
    return true;
}

void UISlider::continueTracking(const UITouch& touch) {
    const double room = bounds().width() - thumbSize;
    if (room <= 0) return;
    const double part = (touch.locationIn(this).x + grip - bounds().minX() - thumbSize / 2) / room;
    change(lowest + (highest - lowest) * part);
}

void UISlider::change(double value) {
    const double before = current;
    setValue(value);
    if (current != before) sendActions(UIControlEvents::valueChanged);
}

bool UISlider::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    if (!isFirstResponder() || !isEnabled()) return UIControl::keyPressed(key);
    const double step = (highest - lowest) / keySteps;
    switch (key.code) {
    case Code::left:
    case Code::down:
        change(current - step);
        break;
    case Code::right:
    case Code::up:
        change(current + step);
        break;
    case Code::home:
        change(lowest);
        break;
    case Code::end:
        change(highest);
        break;
    default:
        return UIControl::keyPressed(key);
    }
    sendActions(UIControlEvents::touchUpInside);
    return true;
}
