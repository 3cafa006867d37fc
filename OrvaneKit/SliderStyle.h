/*
 * Adds the settings of a UISlider to a style chain. The members hand a setter with its arguments,
 * or a closure, to `with` of the base, which gives back the Style, so that the next call can
 * follow in the same expression.
 */
#pragma once

#include "OrvaneKit/ControlStyle.h"
#include "platform/ui/UISlider.h"

namespace styling {

// Style is the class that derives from this one. Members give it back rather than this base, so
// the settings of views and controls stay within reach further down the chain.
template <class Style>
class SliderStyle : public ControlStyle<Style> {
public:
    Style value(double value, bool animated = false) const { return this->with(&UISlider::setValue, value, animated); }
    Style minimumValue(double value) const { return this->with(&UISlider::setMinimumValue, value); }
    Style maximumValue(double value) const { return this->with(&UISlider::setMaximumValue, value); }
    Style minimumTrackTintColor(const UIColor& color) const {
        return this->with(&UISlider::setMinimumTrackTintColor, color);
    }
    Style maximumTrackTintColor(const UIColor& color) const {
        return this->with(&UISlider::setMaximumTrackTintColor, color);
    }
    Style thumbTintColor(const UIColor& color) const { return this->with(&UISlider::setThumbTintColor, color); }
    // Sets the image for the given state, normal unless told otherwise. Another state takes
    // another call in the chain.
    Style setThumbImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal) const {
        return this->with(&UISlider::setThumbImage, image, state);
    }
    Style setMinimumTrackImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal) const {
        return this->with(&UISlider::setMinimumTrackImage, image, state);
    }
    Style setMaximumTrackImage(const Ref<UIImage>& image, unsigned state = UIControlState::normal) const {
        return this->with(&UISlider::setMaximumTrackImage, image, state);
    }
    // Beside the ends of the track.
    Style minimumValueImage(const Ref<UIImage>& image) const {
        return this->with(&UISlider::setMinimumValueImage, image);
    }
    Style maximumValueImage(const Ref<UIImage>& image) const {
        return this->with(&UISlider::setMaximumValueImage, image);
    }
    // Otherwise only the finger that leaves the thumb tells the new value.
    Style continuous(bool isContinuous) const {
        // The flag is a field and has no setter to name, so a closure assigns it.
        return this->with([isContinuous](UISlider& slider) { slider.isContinuous = isContinuous; });
    }
};

} // namespace styling
