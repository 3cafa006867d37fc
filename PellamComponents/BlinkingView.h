#pragma once

#include "platform/ui/UIView.h"

// A caret: one colour that comes and goes.
class BlinkingView final : public UIView {
public:
    explicit BlinkingView(const CGRect& frame = {});

    const UIColor& color() const { return backgroundColor(); }
    void setColor(const UIColor& color) { setBackgroundColor(color); }
    // From bright to pale, in seconds. Counts when it begins to blink the next time.
    double duration = 0.5;

    // Anew, at full strength. Each layout does the same, so a caret that has moved can be seen.
    void startBlinkAnimation();
    void stopBlinkAnimation() { layer()->removeAllAnimations(); }

    void layoutSubviews() override { startBlinkAnimation(); }
};
