#pragma once

#include "platform/ui/TextEditor.h"
#include "platform/ui/UIControl.h"

class TextSelectionGesture;
class UIImage;
class UIImageView;
class UILabel;
class UITextField;

class UITextFieldDelegate {
public:
    virtual bool textFieldShouldBeginEditing(UITextField&) { return true; }
    virtual void textFieldDidBeginEditing(UITextField&) {}
    virtual bool textFieldShouldEndEditing(UITextField&) { return true; }
    virtual void textFieldDidEndEditing(UITextField&) {}
    virtual bool textFieldShouldChangeCharacters(UITextField&, NSRange /*range*/, const QString& /*replacement*/) {
        return true;
    }
    // By the button in the field.
    virtual bool textFieldShouldClear(UITextField&) { return true; }
    // With no, the Return key does nothing.
    virtual bool textFieldShouldReturn(UITextField&) { return true; }

protected:
    ~UITextFieldDelegate() = default;
};

// A line to be written. Return ends editing.
class UITextField : public UIControl, private TextEditorHost {
public:
    enum class BorderStyle {
        none,
        // The look of forms: a surface with round corners, and a button that clears the text.
        roundedRect
    };
    enum class ViewMode { never, whileEditing, unlessEditing, always };

    explicit UITextField(const CGRect& frame = {});
    ~UITextField() override;

    Weak<UITextFieldDelegate> delegate;
    // Posted after each change by a person.
    static const QString textDidChangeNotification;

    QString text() const { return editor->text().string(); }
    virtual void setText(const QString& text);
    QString placeholder() const;
    // As the look has it; the attributed one brings its own.
    void setPlaceholder(const QString& text);
    void setAttributedPlaceholder(const NSAttributedString& text);

    UIFont font() const { return *editor->style().look.font; }
    void setFont(const UIFont& font);
    UIColor textColor() const { return *editor->style().look.foregroundColor; }
    void setTextColor(const UIColor& color);
    NSTextAlignment textAlignment() const { return editor->style().look.paragraphStyle->alignment; }
    void setTextAlignment(NSTextAlignment alignment);
    // Letters shrink down to this size before the text scrolls. 0 = they never do.
    void setMinimumFontSize(double size);
    // How the whole text looks, and how the letter does that is typed next.
    void setDefaultTextAttributes(const TextAttributes& attributes);
    const TextAttributes& typingAttributes() const { return editor->typingAttributes(); }
    void setTypingAttributes(const TextAttributes& attributes) { editor->setTypingAttributes(attributes); }
    // Bold, italic and underlined letters by Ctrl with B, I and U.
    void setAllowsEditingTextAttributes(bool allows);
    // For passwords: dots that nobody can copy or read aloud.
    bool isSecureTextEntry() const { return editor->style().isSecure; }
    void setSecureTextEntry(bool isSecure);

    BorderStyle borderStyle() const { return border; }
    void setBorderStyle(BorderStyle style);
    // In red, for a text that cannot stay as it is.
    bool showsError() const { return hasError; }
    void setShowsError(bool shows);
    // Fills the field behind the text, and another picture while the field is disabled.
    void setBackground(const Ref<UIImage>& image);
    void setDisabledBackground(const Ref<UIImage>& image);
    const Ref<UIView>& leftView() const { return left; }
    void setLeftView(const Ref<UIView>& view);
    void setLeftViewMode(ViewMode mode);
    const Ref<UIView>& rightView() const { return right; }
    void setRightView(const Ref<UIView>& view);
    void setRightViewMode(ViewMode mode);
    // Only while there is text.
    ViewMode clearButtonMode() const { return clearMode; }
    void setClearButtonMode(ViewMode mode);

    // The old text goes when the field gets the focus, or with the first letter that is typed then.
    bool clearsOnBeginEditing = false;
    bool clearsOnInsertion = false;
    Ref<UIView> inputAccessoryView() override { return accessory; }
    void setInputAccessoryView(const Ref<UIView>& view);

    NSRange selectedRange() const { return editor->selectedRange(); }
    void setSelectedRange(NSRange range) { editor->setSelectedRange(range); }

    // Where things stand in the bounds.
    virtual CGRect textRect(const CGRect& bounds) const;
    virtual CGRect editingRect(const CGRect& bounds) const { return textRect(bounds); }
    virtual CGRect placeholderRect(const CGRect& bounds) const { return textRect(bounds); }
    virtual CGRect leftViewRect(const CGRect& bounds) const;
    virtual CGRect rightViewRect(const CGRect& bounds) const;
    virtual CGRect clearButtonRect(const CGRect& bounds) const;

    bool isEditing() const { return isFirstResponder(); }
    // Filters the entries of the menu and the keys.
    bool canPerformAction(UIEditAction action) const override { return editor->canPerform(action); }
    bool openMenu(CGPoint point) override;

    bool becomeFirstResponder() override;
    bool resignFirstResponder() override;
    UITextInput* textInput() override { return isEnabled() ? editor.get() : nullptr; }
    bool keyPressed(const UIKey& key) override;
    bool yieldsToScrolling() const override { return false; }

    void layoutSubviews() override;
    CGSize intrinsicContentSize() const override;
    QString accessibilityLabel() const override;
    QString accessibilityValue() const override { return isSecureTextEntry() ? QString() : text(); }

protected:
    void didBecomeFirstResponder() override;
    void didResignFirstResponder() override;
    void stateDidChange() override;
    std::unique_ptr<FocusRing> makeFocusRing() const override;

private:
    class ClearButton;

    bool editorShouldChange(NSRange range, const QString& replacement) override;
    void editorDidChange() override;
    void editorDidChangeSelection() override { setNeedsLayout(); }
    void editorNeedsLayout() override { setNeedsLayout(); }
    double editorWidth() const override { return roomForText().width(); }

    void showSurface();
    void changeStyle(const std::function<void(TextEditor::Style&)>& change);
    double padding() const { return border == BorderStyle::none ? 0 : 12; }
    bool isDue(ViewMode mode) const;
    bool showsLeftView() const { return left && isDue(leftMode); }
    bool showsRightView() const { return right && isDue(rightMode); }
    bool showsClearButton() const;
    void replace(Ref<UIView>& part, const Ref<UIView>& next);
    void showBackground();
    void clear();
    void empty();
    bool finish();
    void touched(TextSelectionGesture& gesture);
    CGRect roomForText() const { return isEditing() ? editingRect(bounds()) : textRect(bounds()); }
    void placeText(const CGRect& room);

    const Ref<TextEditor> editor;
    const Ref<UILabel> hint;
    const Ref<ClearButton> clearButton;
    Ref<UIView> left, right, accessory;
    ViewMode leftMode = ViewMode::always, rightMode = ViewMode::always;
    Ref<UIImage> enabledImage, disabledImage;
    Ref<UIImageView> background;
    BorderStyle border = BorderStyle::none;
    bool hasError = false;
    ViewMode clearMode = ViewMode::never;
    bool isClearing = false;
};
