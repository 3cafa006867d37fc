#pragma once

#include "platform/ui/UIControl.h"

// To which side, and how far. Sends `valueChanged` while the thumb moves, and `editingDidEnd`.
class DirectionDial final : public UIControl {
public:
    static constexpr double side = 144;

    DirectionDial();

    // In points, up to `farthest` each way.
    const CGSize& value() const { return direction; }
    void setValue(CGSize value);

    static constexpr double farthest = 30;

    void layoutSubviews() override { placeThumb(); }
    bool yieldsToScrolling() const override { return false; }
    QString accessibilityValue() const override;
    // Arrows go on by a point, with Shift by five.
    bool keyPressed(const UIKey& key) override;

protected:
    bool beginTracking(const UITouch& touch) override;
    void continueTracking(const UITouch& touch) override;
    void endTracking(const UITouch* touch) override;

private:
    void follow(const UITouch& touch);
    void placeThumb();

    const Ref<UIView> thumb;
    CGSize direction, former;
};
