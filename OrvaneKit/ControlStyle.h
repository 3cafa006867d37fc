/*
 * Adds the settings of a control to those of ViewStyle. Each method passes a setter or a closure
 * to with() and returns a Style, so that calls can be chained.
 */
#pragma once

#include "OrvaneKit/ViewStyle.h"
#include "platform/ui/UIControl.h"

namespace styling {

// Style is the concrete style: as each result has that type, a chain can go on with methods that
// only the concrete style has. The base depends on it too, which is why with() needs this-> before
// it.
template <class Style>
class ControlStyle : public ViewStyle<Style> {
public:
    Style enabled(bool isEnabled) const { return this->with(&UIControl::setEnabled, isEnabled); }
    Style selected(bool isSelected) const { return this->with(&UIControl::setSelected, isSelected); }
    Style highlighted(bool isHighlighted) const { return this->with(&UIControl::setHighlighted, isHighlighted); }

    Style contentHorizontalAlignment(UIControl::HorizontalAlignment alignment) const {
        return this->with(&UIControl::setContentHorizontalAlignment, alignment);
    }
    Style contentVerticalAlignment(UIControl::VerticalAlignment alignment) const {
        return this->with(&UIControl::setContentVerticalAlignment, alignment);
    }

    // Calls the function of the target for as long as that lives.
    template <class Target, class Class>
    Style addTarget(Target* target, void (Class::*action)(), unsigned events) const {
        // Refers to the parameters of this call, so with() has to run it before the call returns.
        return this->with([&](UIControl& control) { control.addTarget(target, action, events); });
    }
    template <class Target, class Class>
    Style removeTarget(const Target* target, void (Class::*action)(), unsigned events) const {
        return this->with([&](UIControl& control) { control.removeTarget(target, action, events); });
    }
    Style sendActions(unsigned events) const {
        return this->with([events](UIControl& control) { control.sendActions(events); });
    }
};

} // namespace styling
