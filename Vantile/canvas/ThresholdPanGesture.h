#pragma once

#include "platform/ui/UIPanGestureRecognizer.h"

// A pan that tells when it has become a drag: after 30 points, or 60 when several fingers move. It runs from the start
// all the same.
class ThresholdPanGesture final : public UIPanGestureRecognizer {
public:
    using UIPanGestureRecognizer::UIPanGestureRecognizer;

    // The translation is counted from where this became true.
    bool isThresholdExceeded() const { return exceeded && (state() == State::began || state() == State::changed); }

protected:
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void reset() override;

private:
    bool exceeded = false;
};
