#include "platform/ui/UIStepper.h"

#include "platform/foundation/Clock.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr CGSize size{94, 32};
constexpr double radius = 10, lineWidth = 0.5, lineHeight = 14;
constexpr double firstDelay = 0.5, nextDelay = 0.1;

Ref<UIImageView> sign(const char* name) {
    const auto view = make<UIImageView>(UIImage::system(QLatin1String(name), {.pointSize = 13}));
    view->setContentMode(UIViewContentMode::center);
    view->setTintColor(UIColor::white());
    return view;
}

} // namespace

UIStepper::UIStepper()
    : UIControl({{}, size})
    , minus(sign("minus"))
    , plus(sign("plus"))
    , line(make<CALayer>()) {
    setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    layer()->setCornerRadius(radius);
    line->setBackgroundColor(UIColor::gray(1, 0.2));
    layer()->addSublayer(line);
    addSubview(minus);
    addSubview(plus);
    style();
}

void UIStepper::setValue(double value) {
    value = std::clamp(value, lowest, std::max(lowest, highest));
    if (current == value) return;
    current = value;
    style();
}

void UIStepper::setMinimumValue(double value) {
    lowest = value;
    setValue(current);
    style();
}

void UIStepper::setMaximumValue(double value) {
    highest = value;
    setValue(current);
    style();
}

// A side that leads nowhere is dimmed.
void UIStepper::style() {
    minus->setAlpha(current > lowest ? 1 : 0.5);
    plus->setAlpha(current < highest ? 1 : 0.5);
}

void UIStepper::step(int direction) {
    const double before = current;
    setValue(current + direction * stepValue);
    if (current != before) sendActions(UIControlEvents::valueChanged);
}

bool UIStepper::beginTracking(const UITouch& touch) {
    held = touch.locationIn(this).x < bounds().midX() ? -1 : 1;
    ++touches;
    step(held);
    repeatAfter(firstDelay);
    return true;
}

void UIStepper::endTracking(const UITouch*) {
    held = 0;
}

void UIStepper::repeatAfter(double delay) {
    Clock& clock = Clock::current();
    clock.schedule(clock.mediaTime() + delay, weakly(this, [touch = touches](UIStepper& self) {
                       if (self.held == 0 || self.touches != touch) return;
                       if (self.isHighlighted()) self.step(self.held);
                       self.repeatAfter(nextDelay);
                   }));
}

bool UIStepper::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    const int direction = key.code == Code::left || key.code == Code::down  ? -1
                          : key.code == Code::right || key.code == Code::up ? 1
                                                                            : 0;
    if (direction == 0 || !isFirstResponder() || !isEnabled()) return UIControl::keyPressed(key);
    step(direction);
    return true;
}

void UIStepper::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
}

CGSize UIStepper::intrinsicContentSize() const {
    return size;
}

void UIStepper::layoutSubviews() {
    const CGRect& own = bounds();
    const double half = own.width() / 2;
    minus->setFrame({own.minX(), own.minY(), half, own.height()});
    plus->setFrame({own.midX(), own.minY(), half, own.height()});
    line->setFrame({own.midX() - lineWidth / 2, own.midY() - lineHeight / 2, lineWidth, lineHeight});
}
