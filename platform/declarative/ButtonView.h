#pragma once

#include "platform/ui/FocusRing.h"
#include "platform/ui/UIControl.h"

// Takes the touches of all that it holds but other buttons.
class ButtonView final : public UIControl {
public:
    Ref<UIView> hitTest(CGPoint point) override {
        const Ref<UIView> hit = UIView::hitTest(point);
        return !hit || dynamic_cast<const ButtonView*>(hit.get()) ? hit : Ref<UIView>(this);
    }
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
