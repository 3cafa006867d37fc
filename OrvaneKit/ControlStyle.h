#pragma once

#include "OrvaneKit/ViewStyle.h"
#include "platform/ui/UIControl.h"

namespace styling {

template <class Style>
class ControlStyle : public ViewStyle<Style> {
public:
    Style enabled(bool isEnabled) const { return this->with(&UIControl::setEnabled, isEnabled); }
    Style selected(bool isSelected) const { return this->with(&UIControl::setSelected, isSelected); }
    Style highlighted(bool isHighlighted) const { return this->with(&UIControl::setHighlighted, isHighlighted); }

    // Calls the function of the target for as long as that lives.
    template <class Target, class Class>
    Style addTarget(Target* target, void (Class::*action)(), unsigned events) const {
        return this->with([&](UIControl& control) { control.addTarget(target, action, events); });
    }
    Style sendActions(unsigned events) const {
        return this->with([events](UIControl& control) { control.sendActions(events); });
    }
};

} // namespace styling
