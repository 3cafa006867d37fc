#pragma once

#include "OrvaneKit/ButtonStyle.h"
#include "OrvaneKit/ImageViewStyle.h"
#include "OrvaneKit/ListStyles.h"
#include "OrvaneKit/SliderStyle.h"
#include "OrvaneKit/StackViewStyle.h"
#include "OrvaneKit/TextInputStyles.h"

// The members for a class of views are those of its nearest base in this list. Never called.
namespace styling {
template <class Style>
ViewStyle<Style> membersFor(const UIView*);
template <class Style>
LabelStyle<Style> membersFor(const UILabel*);
template <class Style>
ImageViewStyle<Style> membersFor(const UIImageView*);
template <class Style>
StackViewStyle<Style> membersFor(const UIStackView*);
template <class Style>
CollectionViewStyle<Style> membersFor(const UICollectionView*);
template <class Style>
TableViewStyle<Style> membersFor(const UITableView*);
template <class Style>
TextViewStyle<Style> membersFor(const UITextView*);
template <class Style>
ControlStyle<Style> membersFor(const UIControl*);
template <class Style>
ButtonStyle<Style> membersFor(const UIButton*);
template <class Style>
BigAreaButtonStyle<Style> membersFor(const BigAreaButton*);
template <class Style>
SliderStyle<Style> membersFor(const UISlider*);
template <class Style>
TextFieldStyle<Style> membersFor(const UITextField*);
} // namespace styling

// A view that is set up in one expression. Each member changes the view and hands the chain on.
template <class View>
class StyleObject : public decltype(styling::membersFor<StyleObject<View>>(static_cast<View*>(nullptr))) {
public:
    explicit StyleObject(const Ref<View>& base)
        : base(base) {}

    const Ref<View> base;
};

// Begins a chain:
//
//     style(title).text("onboarding.hello").systemFont(22, UIFont::Weight::bold).textColor(UIColor::white());
template <class View>
StyleObject<View> style(const Ref<View>& view) {
    return StyleObject<View>(view);
}
