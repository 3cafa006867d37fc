#include "PellamComponents/SliderComponent.h"

#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIKey.h"

#include <algorithm>

namespace {

constexpr double keySteps = 20;

} // namespace

void SliderComponent::didInit() {
    UIControl::didInit();
    percent = combineLatest(value.publisher(), minValue.publisher(), maxValue.publisher())
                  .sink([this](double value, double lowest, double highest) {
                      currentPercent = highest == lowest ? 0 : (value - lowest) / (highest - lowest);
                  });
    value.didSet([this] { updateUI(false); });
    valueDescription.didSet([this] { updateUI(false); });
}

void SliderComponent::follow(const UIGestureRecognizer& gesture, double wanted) {
    using State = UIGestureRecognizer::State;
    if (gesture.state() == State::began) valueBeforeDrag = value;
    value = gesture.state() == State::cancelled ? valueBeforeDrag : wanted;
    sendActions(UIControlEvents::valueChanged);
}

bool SliderComponent::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    if (!isFirstResponder() || !isEnabled()) return UIControl::keyPressed(key);
    const double step = (maxValue.get() - minValue.get()) / keySteps;
    double next = value;
    switch (key.code) {
    case Code::left:
    case Code::down:
        next -= step;
        break;
    case Code::right:
    case Code::up:
        next += step;
        break;
    case Code::home:
        next = minValue;
        break;
    case Code::end:
        next = maxValue;
        break;
    default:
        return UIControl::keyPressed(key);
    }
    const auto [lowest, highest] = std::minmax(minValue.get(), maxValue.get());
    value = std::clamp(next, lowest, highest);
    sendActions(UIControlEvents::valueChanged);
    sendActions(UIControlEvents::editingDidEnd);
    return true;
}
