#pragma once

#include "OrvaneKit/ControlStyle.h"
#include "platform/ui/UISlider.h"

namespace styling {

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
};

} // namespace styling
