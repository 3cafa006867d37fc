#pragma once

#include "platform/ui/UIGestureRecognizer.h"

// A finger that stays in its place for a while, and may move then. Without a duration it begins at the first contact.
class UILongPressGestureRecognizer : public UIGestureRecognizer {
public:
    using UIGestureRecognizer::UIGestureRecognizer;

    double minimumPressDuration = 0.5;
    double allowableMovement = 10;
    int numberOfTouchesRequired = 1;
    // Before the finger stays.
    int numberOfTapsRequired = 0;

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void reset() override;
    bool isWaitingForTouches() const override { return taps > 0; }

private:
    int taps = 0;
    unsigned attempt = 0;
};
