#include "PellamComponents/SmallSlider.h"

#include "OrvaneKit/Haptics.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>

namespace {

constexpr double ringWidth = 3;

Ref<UIView> part(double height) {
    const auto view = make<UIView>(CGRect(0, 0, height, height));
    view->setBackgroundColor(UIColor::gray(97 / 255.0));
    view->layer()->setCornerRadius(height / 2);
    return view;
}

} // namespace

SmallSlider::SmallSlider(const CGRect& frame)
    : SliderComponent(frame)
    , strip(make<UIView>())
    , track(part(sliderHeight))
    , thumb(part(thumbWidth)) {
    thumb->layer()->setBorderWidth(ringWidth);
    thumb->layer()->setBorderColor(UIColor::white());
    addSubview(strip);
    strip->addSubview(track);
    strip->addSubview(thumb);
}

void SmallSlider::didInit() {
    SliderComponent::didInit();
    strip->addGestureRecognizer(make<UITapGestureRecognizer>(this, &SmallSlider::touched));
    strip->addGestureRecognizer(make<UIPanGestureRecognizer>(this, &SmallSlider::touched));
}

void SmallSlider::updateUI(bool animated) {
    animate(animated ? animationDuration : 0, [this] { layOut(); });
}

void SmallSlider::layOut() {
    const double width = bounds().width(), way = std::max(width - thumbWidth, 0.0);
    strip->setFrame({0, 0, width, height});
    track->setFrame({0, (height - sliderHeight) / 2, width, sliderHeight});
    track->layer()->setCornerRadius(sliderHeight / 2);
    thumb->setBounds({0, 0, thumbWidth, thumbWidth});
    thumb->layer()->setCornerRadius(thumbWidth / 2);
    thumb->setCenter({thumbWidth / 2 + way * std::clamp(currentPercent.get(), 0.0, 1.0), height / 2});
}

void SmallSlider::touched(UIGestureRecognizer& gesture) {
    const double way = bounds().width() - thumbWidth;
    if (way <= 0) return;
    const double part = std::clamp((gesture.locationIn(this).x - thumbWidth / 2) / way, 0.0, 1.0);
    follow(gesture, minValue + part * (maxValue.get() - minValue.get()));
    using State = UIGestureRecognizer::State;
    const State state = gesture.state();
    if (state == State::began || state == State::changed) return;
    sendActions(UIControlEvents::editingDidEnd);
    if (state == State::ended) Vibrate(VibroStyle::minimal);
}

void SmallSlider::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
    setUserInteractionEnabled(isEnabled());
}

std::unique_ptr<FocusRing> SmallSlider::makeFocusRing() const {
    return std::make_unique<FocusRing>(*thumb, thumbWidth / 2);
}
