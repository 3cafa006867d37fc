#include "platform/ui/UIScreenEdgePanGestureRecognizer.h"

void UIScreenEdgePanGestureRecognizer::touchesBegan(const UITouches& touches, const UIEvent& event) {
    constexpr double edge = 20;
    if (state() == State::possible && touches[0]->locationIn(nullptr).x > edge) return setState(State::failed);
    UIPanGestureRecognizer::touchesBegan(touches, event);
}
