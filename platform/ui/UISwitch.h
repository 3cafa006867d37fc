#pragma once

#include "platform/ui/UIControl.h"

// On or off. A tap changes it, and so does drawing the knob across.
class UISwitch : public UIControl {
public:
    UISwitch();

    bool isOn() const { return on_; }
    void setOn(bool isOn, bool animated = false);
    void setOnTintColor(const UIColor& color);

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
    // Always of its own size.
    void setFrame(const CGRect& frame) override;
    bool yieldsToScrolling() const override { return false; }

protected:
    void stateDidChange() override;
    bool beginTracking(const UITouch& touch) override;
    void continueTracking(const UITouch& touch) override;
    void endTracking(const UITouch* touch) override;
    void activate() override;

private:
    void change(bool isOn);
    void show(bool isOn);

    const Ref<UIView> knob;
    UIColor onColor;
    bool on_ = false;
    // Where the knob is while a finger draws it.
    bool isShownOn = false;
    bool isDrawn = false;
};
