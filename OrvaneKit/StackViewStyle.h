/*
 * Adds the settings and the arranged views of a UIStackView to a style chain. The members hand a
 * setter with its arguments, or a closure, to `with` of the base, which gives back the Style for
 * the next call.
 */
#pragma once

#include "OrvaneKit/ViewStyle.h"
#include "platform/ui/UIStackView.h"

namespace styling {

template <class Style>
class StackViewStyle : public ViewStyle<Style> {
public:
    Style axis(UIStackView::Axis axis) const { return this->with(&UIStackView::setAxis, axis); }
    Style distribution(UIStackView::Distribution next) const { return this->with(&UIStackView::setDistribution, next); }
    Style alignment(UIStackView::Alignment alignment) const {
        return this->with(&UIStackView::setAlignment, alignment);
    }
    Style spacing(double spacing) const { return this->with(&UIStackView::setSpacing, spacing); }
    Style customSpacing(double spacing, const UIView& after) const {
        // The closure refers to the arguments of this call, so `with` has to run it before it
        // returns.
        return this->with([&](UIStackView& stack) { stack.setCustomSpacing(spacing, after); });
    }
    Style layoutMarginsRelativeArrangement(bool isRelative) const {
        return this->with(&UIStackView::setLayoutMarginsRelativeArrangement, isRelative);
    }
    // Spacings lead from one line of text to the next.
    Style baselineRelativeArrangement(bool isRelative) const {
        return this->with(&UIStackView::setBaselineRelativeArrangement, isRelative);
    }
    Style addArrangedSubview(const Ref<UIView>& view) const {
        return this->with(&UIStackView::addArrangedSubview, view);
    }
    // The index depends on the calls before it: after two views were added to an empty stack, 1
    // puts this one between them.
    Style insertArrangedSubview(const Ref<UIView>& view, std::size_t index) const {
        return this->with(&UIStackView::insertArrangedSubview, view, index);
    }
    Style removeArrangedSubview(const Ref<UIView>& view) const {
        return this->with(&UIStackView::removeArrangedSubview, view);
    }
};

} // namespace styling
