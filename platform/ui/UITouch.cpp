/*
 * Keeps a touch's latest place in window points and converts it for a view on request.
 */
#include "platform/ui/UITouch.h"

#include "platform/ui/UIView.h"

CGPoint UITouch::locationIn(const UIView* view) const {
    return view ? view->convertFrom(nullptr, now) : now;
}

void UITouch::update(Phase phase, CGPoint location, double timestamp) {
    now = location;
    currentPhase = phase;
    // A resting finger keeps its last time.
    if (phase != Phase::stationary) time = timestamp;
}
