#pragma once

#include "platform/ui/UIControl.h"

#include <map>

class UIImage;
class UIImageView;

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
    void setThumbTintColor(const UIColor& color) { thumb->setBackgroundColor(color); }
    // Pictures in place of the thumb and of both sides of the track. Cap insets keep the ends of a track as they are.
    void setThumbImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal);
    void setMinimumTrackImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal);
    void setMaximumTrackImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal);
    // Beside the ends of the track.
    void setMinimumValueImage(const Ref<UIImage>& image) { setEnd(lowEnd, image); }
    void setMaximumValueImage(const Ref<UIImage>& image) { setEnd(highEnd, image); }
    // Otherwise only the finger that leaves the thumb tells the new value.
    bool isContinuous = true;

    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;
    bool yieldsToScrolling() const override { return false; }
    // Arrows move the thumb by a twentieth of the way, Home and End to its ends.
    bool keyPressed(const UIKey& key) override;

protected:
    void stateDidChange() override;
    bool beginTracking(const UITouch& touch) override;
    void continueTracking(const UITouch& touch) override;
    void endTracking(const UITouch* touch) override;
    std::unique_ptr<FocusRing> makeFocusRing() const override;

private:
    // A part that may have pictures.
    struct Skin {
        std::map<unsigned, Ref<UIImage>> images;
        Ref<UIImageView> view;
    };

    void place();
    void change(double value);
    void setEnd(Ref<UIImageView>& end, const Ref<UIImage>& image);
    void setSkin(Skin& skin, UIView& plain, const Ref<UIImage>& image, unsigned state);
    void show(Skin& skin, UIView& plain);
    // From end to end, with the thumb.
    CGRect track() const;
    double thumbWidth() const;

    double current = 0, lowest = 0, highest = 1;
    const Ref<UIView> highTrack, lowTrack, thumb;
    // From the finger to the middle of the thumb.
    double grip = 0;
    // Before the finger came.
    double former = 0;
    Skin thumbSkin, lowSkin, highSkin;
    Ref<UIImageView> lowEnd, highEnd;
};
