#pragma once

#include "platform/ui/UIControl.h"

class UIImageView;

// A value that goes up and down by steps, again and again while a side is held.
class UIStepper : public UIControl {
public:
    UIStepper();

    double value() const { return current; }
    // Kept within the range.
    void setValue(double value);
    void setMinimumValue(double value);
    void setMaximumValue(double value);
    double stepValue = 1;

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
    void layoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

protected:
    void stateDidChange() override;
    bool beginTracking(const UITouch& touch) override;
    void endTracking(const UITouch* touch) override;

private:
    void step(int direction);
    void repeatAfter(double delay);
    void style();

    const Ref<UIImageView> minus, plus;
    const Ref<CALayer> line;
    double current = 0, lowest = 0, highest = 100;
    // The side that is held.
    int held = 0;
    // Tells a late repetition that its touch is over.
    unsigned touches = 0;
};
