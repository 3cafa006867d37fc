#pragma once

#include "OrvaneKit/ControlStyle.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UITextView.h"

namespace styling {

template <class Style>
class TextFieldStyle : public ControlStyle<Style> {
public:
    // The text of a key in the person's language.
    Style placeholder(const QString& key) const { return this->with(&UITextField::setPlaceholder, localized(key)); }
    Style attributedPlaceholder(const NSAttributedString& text) const {
        return this->with(&UITextField::setAttributedPlaceholder, text);
    }
    Style borderStyle(UITextField::BorderStyle style) const { return this->with(&UITextField::setBorderStyle, style); }
    Style clearButtonMode(UITextField::ViewMode mode) const {
        return this->with(&UITextField::setClearButtonMode, mode);
    }
    Style leftView(const Ref<UIView>& view) const { return this->with(&UITextField::setLeftView, view); }
};

template <class Style>
class TextViewStyle : public ViewStyle<Style> {
public:
    Style text(const QString& text) const { return this->with(&UITextView::setText, text); }
    Style textContainerInset(const UIEdgeInsets& insets) const {
        return this->with(&UITextView::setTextContainerInset, insets);
    }
};

} // namespace styling
