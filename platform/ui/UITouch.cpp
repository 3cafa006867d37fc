#include "platform/ui/UITouch.h"

#include "platform/ui/UIView.h"

namespace {

CGPoint converted(CGPoint inWindow, const UIView* view) {
    return view ? view->convertFrom(nullptr, inWindow) : inWindow;
}

} // namespace

CGPoint UITouch::locationIn(const UIView* view) const {
    return converted(now, view);
}

CGPoint UITouch::previousLocationIn(const UIView* view) const {
    return converted(before, view);
}

void UITouch::update(Phase phase, CGPoint location, double timestamp) {
    before = std::exchange(now, location);
    currentPhase = phase;
    if (phase != Phase::stationary) time = timestamp;
}
