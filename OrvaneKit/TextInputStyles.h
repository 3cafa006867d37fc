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
    Style leftViewMode(UITextField::ViewMode mode) const { return this->with(&UITextField::setLeftViewMode, mode); }
    Style rightView(const Ref<UIView>& view) const { return this->with(&UITextField::setRightView, view); }
    Style rightViewMode(UITextField::ViewMode mode) const { return this->with(&UITextField::setRightViewMode, mode); }
    Style background(const Ref<UIImage>& image) const { return this->with(&UITextField::setBackground, image); }
    Style disabledBackground(const Ref<UIImage>& image) const {
        return this->with(&UITextField::setDisabledBackground, image);
    }

    // Letters shrink down to this size before the text scrolls.
    Style minimumFontSize(double size) const { return this->with(&UITextField::setMinimumFontSize, size); }
    Style defaultTextAttributes(const TextAttributes& attributes) const {
        return this->with(&UITextField::setDefaultTextAttributes, attributes);
    }
    Style typingAttributes(const TextAttributes& attributes) const {
        return this->with(&UITextField::setTypingAttributes, attributes);
    }
    // Ctrl with B, I and U changes how the selected letters look.
    Style allowsEditingTextAttributes(bool allows) const {
        return this->with(&UITextField::setAllowsEditingTextAttributes, allows);
    }
    // The old text goes when the field gets the focus, or with the first letter that is typed then.
    Style clearsOnBeginEditing(bool clears) const {
        return this->with([clears](UITextField& field) { field.clearsOnBeginEditing = clears; });
    }
    Style clearsOnInsertion(bool clears) const {
        return this->with([clears](UITextField& field) { field.clearsOnInsertion = clears; });
    }
    // At the foot of the screen while the field is edited.
    Style inputAccessoryView(const Ref<UIView>& view) const {
        return this->with(&UITextField::setInputAccessoryView, view);
    }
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
