#include "platform/ui/UIRotationGestureRecognizer.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double threshold = 3 * std::numbers::pi / 180;

} // namespace

double UIRotationGestureRecognizer::angle() const {
    const CGPoint way = touches()[1]->locationIn(nullptr) - touches()[0]->locationIn(nullptr);
    return std::atan2(way.y, way.x);
}

void UIRotationGestureRecognizer::touchesBegan(const UITouches&, const UIEvent&) {
    if (touches().size() >= 2) lastAngle = angle();
}

void UIRotationGestureRecognizer::touchesMoved(const UITouches&, const UIEvent&) {
    if (touches().size() < 2) return;
    const double now = angle();
    turned += std::remainder(now - lastAngle, 2 * std::numbers::pi);
    lastAngle = now;
    if (state() != State::possible) {
        setState(State::changed);
    } else if (std::abs(turned) > threshold) {
        setState(State::began);
    }
}

void UIRotationGestureRecognizer::touchesEnded(const UITouches&, const UIEvent&) {
    if (touches().size() >= 2) {
        lastAngle = angle();
    } else if (state() != State::possible) {
        setState(State::ended);
    }
}

void UIRotationGestureRecognizer::reset() {
    turned = lastAngle = 0;
}
