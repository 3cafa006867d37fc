#pragma once

#include "platform/ui/UITextField.h"

class UIButton;
class UISearchBar;

class UISearchBarDelegate {
public:
    virtual void searchBarTextDidBeginEditing(UISearchBar&) {}
    virtual void searchBarTextDidChange(UISearchBar&, const QString& /*text*/) {}
    // By the cross in the field, after the change.
    virtual void searchBarTextWasCleared(UISearchBar&) {}
    // However the bar has lost the focus.
    virtual void searchBarTextDidEndEditing(UISearchBar&) {}
    virtual void searchBarCancelButtonClicked(UISearchBar&) {}

protected:
    ~UISearchBarDelegate() = default;
};

// A field for what is sought, with a magnifier, and if wished a button beside it that gives up.
class UISearchBar : public UIView, public UITextFieldDelegate {
public:
    explicit UISearchBar(const CGRect& frame = {});

    Weak<UISearchBarDelegate> delegate;

    QString text() const { return field->text(); }
    void setText(const QString& text) { field->setText(text); }
    void setPlaceholder(const QString& text) { field->setPlaceholder(text); }
    const Ref<UITextField>& searchTextField() const { return field; }
    bool showsCancelButton() const { return isCancelShown; }
    void setShowsCancelButton(bool shows, bool animated = false);

    // The field has the focus in place of the bar.
    bool becomeFirstResponder() override { return field->becomeFirstResponder(); }
    bool resignFirstResponder() override { return field->resignFirstResponder(); }

    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

private:
    void textFieldDidBeginEditing(UITextField&) override;
    void textFieldDidEndEditing(UITextField&) override;
    bool textFieldShouldClear(UITextField&) override { return isClearing = true; }
    void textChanged();
    void cancelled();

    const Ref<UITextField> field;
    const Ref<UIButton> cancel;
    bool isCancelShown = false;
    bool isClearing = false;
};
