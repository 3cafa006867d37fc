#pragma once

#include "platform/ui/UIPanGestureRecognizer.h"

// One finger from the moment in which it comes down: a tap counts, too. A second finger cancels it.
class TouchDownPanGestureRecognizer final : public UIPanGestureRecognizer {
public:
    using UIPanGestureRecognizer::UIPanGestureRecognizer;

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override {
        UIPanGestureRecognizer::touchesBegan(touches, event);
        setState(numberOfTouches() < 2 ? State::began : State::cancelled);
    }
    void touchesMoved(const UITouches& touches, const UIEvent& event) override {
        UIPanGestureRecognizer::touchesMoved(touches, event);
        if (numberOfTouches() > 1 && state() != State::cancelled && state() != State::failed)
            setState(State::cancelled);
    }
};
