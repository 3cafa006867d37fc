#pragma once

#include "platform/ui/UIGestureRecognizer.h"

// Fingers that come down and go up again in their place, once or several times in a row.
class UITapGestureRecognizer : public UIGestureRecognizer {
public:
    using UIGestureRecognizer::UIGestureRecognizer;

    int numberOfTapsRequired = 1;
    int numberOfTouchesRequired = 1;

    CGPoint locationIn(const UIView* view) const override;
    bool isWaitingForTouches() const override { return taps > 0 && taps < numberOfTapsRequired; }

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void reset() override;
    // A single tap does not end the wait for a double one.
    bool canPrevent(const UIGestureRecognizer& other) const override;

private:
    int taps = 0;
    int fingers = 0;
    CGPoint place;
    // Tells a late time-out that its gesture is over.
    unsigned attempt = 0;
};
