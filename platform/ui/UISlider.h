#pragma once

#include "platform/ui/UIControl.h"

// A value between two others, held by a thumb. The value changes while the thumb moves; the finger that leaves it tells
// that it is chosen.
class UISlider : public UIControl {
public:
    explicit UISlider(const CGRect& frame = {});

    double value() const { return current; }
    // Kept within the range.
    void setValue(double value, bool animated = false);
    double minimumValue() const { return lowest; }
    void setMinimumValue(double value);
    double maximumValue() const { return highest; }
    void setMaximumValue(double value);

    // Of the track on the side of the lower values, and on the other.
    void setMinimumTrackTintColor(const UIColor& color) { lowTrack->setBackgroundColor(color); }
    void setMaximumTrackTintColor(const UIColor& color) { highTrack->setBackgroundColor(color); }

    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;
    bool yieldsToScrolling() const override { return false; }
    // Arrows move the thumb by a twentieth of the way, Home and End to its ends.
    bool keyPressed(const UIKey& key) override;

protected:
    void stateDidChange() override;
    bool beginTracking(const UITouch& touch) override;
    void continueTracking(const UITouch& touch) override;
    std::unique_ptr<FocusRing> makeFocusRing() const override;

private:
    void place();
    void change(double value);

    double current = 0, lowest = 0, highest = 1;
    const Ref<UIView> highTrack, lowTrack, thumb;
    // From the finger to the middle of the thumb.
    double grip = 0;
};
