/*
 * Measures how far the fingers are spread and divides by `unit` to get the scale. When fingers
 * come or go, `unit` is fitted to the new spread, so the scale doesn't jump.
 */
#include "platform/ui/UIPinchGestureRecognizer.h"

#include <cmath>

namespace {

constexpr double threshold = 8;

} // namespace

void UIPinchGestureRecognizer::setScale(double scale) {
    factor = scale;
    if (touches().size() >= 2 && scale > 0) unit = spread() / scale;
}

// Twice the mean distance from the middle: for two fingers the way between them.
double UIPinchGestureRecognizer::spread() const {
    const CGPoint middle = UIGestureRecognizer::locationIn(nullptr);
    double sum = 0;
    for (const auto& touch : touches())
        sum += distance(touch->locationIn(nullptr), middle);
    // At least 1, so that fingers on one spot can't make `unit` zero.
    return std::max(2 * sum / double(touches().size()), 1.0);
}

void UIPinchGestureRecognizer::touchesBegan(const UITouches&, const UIEvent&) {
    if (touches().size() < 2) return;
    firstSpread = spread();
    // With a spread of 200 and a factor of 2 the unit becomes 100, and the next move goes on from
    // 2.
    unit = firstSpread / factor;
}

void UIPinchGestureRecognizer::touchesMoved(const UITouches&, const UIEvent&) {
    if (touches().size() < 2) return;
    const double now = spread();
    factor = now / unit;
    if (state() != State::possible) {
        setState(State::changed);
    } else if (std::abs(now - firstSpread) > threshold) {
        setState(State::began);
    }
}

void UIPinchGestureRecognizer::touchesEnded(const UITouches&, const UIEvent&) {
    if (touches().size() >= 2) {
        unit = spread() / factor;
    } else if (state() != State::possible) {
        setState(State::ended);
    }
}

void UIPinchGestureRecognizer::reset() {
    factor = 1;
    firstSpread = unit = 0;
}
