#include "PellamComponents/KeyBrush.h"

#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/UIKey.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Of the brush's size. Even the long way leaves no gap between two dabs.
constexpr double shortWay = 0.1, longWay = 0.5;

} // namespace

KeyBrush::KeyBrush()
    : ring(make<UIView>()) {
    ring->setUserInteractionEnabled(false);
    addSubview(ring);
    setAccessibilityLabel(localized("handle.brush"));
}

KeyBrush::~KeyBrush() = default;

void KeyBrush::setSize(double diameter) {
    size = diameter;
    setNeedsLayout();
    if (line) showLine();
}

void KeyBrush::layoutSubviews() {
    ring->setFrame({spot() - CGPoint{size / 2, size / 2}, {size, size}});
}

CGPoint KeyBrush::spot() const {
    return {place.x * bounds().width(), place.y * bounds().height()};
}

void KeyBrush::showLine() {
    line = FocusRing::within(*ring, size / 2, UIColor::named("systemYellow"));
}

void KeyBrush::didResignFirstResponder() {
    line = nullptr;
}

void KeyBrush::move(CGPoint way) {
    const CGSize all = bounds().size;
    place = {std::clamp(place.x + way.x * size / all.width, 0.0, 1.0),
             std::clamp(place.y + way.y * size / all.height, 0.0, 1.0)};
    setNeedsLayout();
}

bool KeyBrush::keyPressed(const UIKey& key) {
    using enum UIKey::Code;
    const CGPoint way(int(key.code == right) - int(key.code == left), int(key.code == down) - int(key.code == up));
    const bool isSpace = key.code == character && key.characters == QLatin1String(" ");
    const bool isOurs = (way != CGPoint() || isSpace || key.code == enter) && !key.control && !key.alt;
    if (!isOurs || !isFirstResponder() || bounds().isEmpty()) return UIView::keyPressed(key);
    if (way != CGPoint()) {
        move(way * (key.shift ? longWay : shortWay));
    } else {
        (isSpace || !click ? paint : click)(spot());
    }
    return true;
}

// By name

QString KeyBrush::accessibilityValue() const {
    const auto percent = [](double part) { return QString::number(std::lround(100 * part)); };
    return format(localized("handle.spot"), {percent(place.x), percent(place.y)});
}

std::vector<HandledThings::Action> KeyBrush::accessibilityActions(const UIView& thing) {
    if (&thing != this) return {};
    const auto named = [](const char* name, std::function<void()> work) {
        return Action{localized(QString::fromLatin1(name)), std::move(work)};
    };
    const auto go = [&](const char* name, CGPoint way) { return named(name, [=, this] { move(way * longWay); }); };
    return {named("handle.paint", [this] { paint(spot()); }), go("handle.left", {-1, 0}), go("handle.right", {1, 0}),
            go("handle.up", {0, -1}), go("handle.down", {0, 1})};
}
