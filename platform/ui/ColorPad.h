#pragma once

#include "platform/ui/UIControl.h"

class CAGradientLayer;

// A field of colours, or a strip of them, from which the place of the thumb chooses.
class ColorPad final : public UIControl {
public:
    // A strip chooses only from left to right.
    explicit ColorPad(bool isStrip);

    // In parts of the width and height.
    CGPoint value() const { return place; }
    void setValue(CGPoint value);
    void setThumbColor(const UIColor& color) { thumb->setBackgroundColor(color); }

    // Passes across the pad, and over it, in a field, another one from above to below.
    void setColorsAcross(const std::vector<UIColor>& colors);
    void setColorsDown(const std::vector<UIColor>& colors);

    void layoutSubviews() override;
    // Arrows move the thumb.
    bool keyPressed(const UIKey& key) override;
    // The pad itself is dragged.
    bool yieldsToScrolling() const override { return false; }

protected:
    bool beginTracking(const UITouch& touch) override;
    void continueTracking(const UITouch& touch) override;

private:
    // The middle of the thumb stays within a strip, and gets to the edges of a field.
    CGRect reach() const;
    void follow(const UITouch& touch);

    const bool isStrip;
    CGPoint place{0.5, 0.5};
    const Ref<UIView> surface;
    const Ref<CAGradientLayer> across, down;
    const Ref<UIView> thumb;
};
