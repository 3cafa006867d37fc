#pragma once

#include "platform/ui/FocusRing.h"
#include "platform/ui/UIControl.h"

// Takes the touches of all that it holds.
class ButtonView final : public UIControl {
public:
    Ref<UIView> hitTest(CGPoint point) override { return UIView::hitTest(point) ? Ref<UIView>(this) : nullptr; }
    bool pointInside(CGPoint point) const override;

    std::function<void()> changed;
    // In a list a tap beside it counts too.
    bool answersForRow = false;
    UIColor focusColor;

protected:
    std::unique_ptr<FocusRing> makeFocusRing() const override;
    void stateDidChange() override {
        if (changed) changed();
    }
};
