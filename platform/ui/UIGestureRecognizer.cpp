/*
 * Holds what gesture recognisers have in common: state changes pass through the dispatcher and are
 * dropped while there is none, and positions are worked out from the fingers.
 */
#include "platform/ui/UIGestureRecognizer.h"

#include "platform/ui/TouchDispatcher.h"
#include "platform/ui/UIView.h"

void UIGestureRecognizer::setEnabled(bool isEnabled) {
    if (enabled == isEnabled) return;
    enabled = isEnabled;
    if (!enabled) cancel();
}

void UIGestureRecognizer::cancel() {
    if (!dispatcher) return;
    setState(State::cancelled);
    tracked.clear();
    reset();
}

void UIGestureRecognizer::setState(State state) {
    if (dispatcher) dispatcher->change(*this, state);
}

void UIGestureRecognizer::touchesCancelled(const UITouches&, const UIEvent&) {
    setState(State::cancelled);
}

CGPoint UIGestureRecognizer::locationIn(const UIView* view) const {
    // Once no finger is down, the touches known since the last reset stand in. Fingers at (10, 20)
    // and (30, 40) give (20, 30).
    const UITouches& fingers = tracked.empty() ? known : tracked;
    CGPoint sum;
    for (const auto& touch : fingers)
        sum = sum + touch->locationIn(view);
    return fingers.empty() ? sum : sum * (1 / double(fingers.size()));
}

CGPoint UIGestureRecognizer::locationOfTouch(int index, const UIView* view) const {
    return index >= 0 && index < numberOfTouches() ? tracked[std::size_t(index)]->locationIn(view) : locationIn(view);
}
