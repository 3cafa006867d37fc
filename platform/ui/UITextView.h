#pragma once

#include "platform/ui/TextEditor.h"
#include "platform/ui/UIScrollView.h"

class TextSelectionGesture;
class UITextView;

// What a person types or pastes goes: should change, did change, did change selection. What the program sets is not
// told, but for the selection.
class UITextViewDelegate {
public:
    virtual bool textViewShouldBeginEditing(UITextView&) { return true; }
    virtual void textViewDidBeginEditing(UITextView&) {}
    virtual bool textViewShouldEndEditing(UITextView&) { return true; }
    virtual void textViewDidEndEditing(UITextView&) {}
    // With no, nothing happens; the delegate may write a text of its own instead.
    virtual bool textViewShouldChangeText(UITextView&, NSRange /*range*/, const QString& /*replacement*/) {
        return true;
    }
    // What undo brings back of that part, where other letters are shown than were typed.
    virtual NSAttributedString textViewTyped(UITextView&, NSRange /*range*/, const NSAttributedString& shown) {
        return shown;
    }
    virtual void textViewDidChange(UITextView&) {}
    virtual void textViewDidChangeSelection(UITextView&) {}
    // With yes, the page opens in the browser.
    virtual bool textViewShouldOpen(UITextView&, const QUrl& /*link*/, NSRange /*range*/) { return true; }

protected:
    ~UITextViewDelegate() = default;
};

// Many lines of text, to be read or written.
class UITextView : public UIScrollView, private TextEditorHost {
public:
    using Affinity = TextLayout::Affinity;

    explicit UITextView(const CGRect& frame = {});
    ~UITextView() override;

    // Hears of the text; the delegate of the scroll view hears of scrolling.
    Weak<UITextViewDelegate> delegate;

    QString text() const { return attributedText().string(); }
    virtual void setText(const QString& text) { setAttributedText(NSAttributedString(text)); }
    // What an input method is still composing shows, but is no part of it. Setting it puts the caret at the end.
    const NSAttributedString& attributedText() const { return editor->text(); }
    void setAttributedText(const NSAttributedString& text);
    // While the delegate is asked: whether the new letters come from an input method.
    bool isInsertingComposedText() const { return editor->isInsertingComposedText(); }
    // As if the person had deleted all of it, who can take that back.
    void clear() { editor->replaceAll({}); }
    // Something that was set beside the text is taken back in its turn among the letters.
    void addStep(std::function<void()> toBefore, std::function<void()> toAfter, const void* slider = nullptr) {
        editor->addStep(std::move(toBefore), std::move(toAfter), slider);
    }
    // Of a view whose place it takes, with the same words.
    void takeHistory(UITextView& former) { editor->takeHistory(*former.editor); }
    // What was done so far is taken back by somebody else.
    void forgetHistory() { editor->forgetHistory(); }
    // What is selected stays marked while the keys are elsewhere.
    void keepMark() { editor->keepsMark = true; }
    bool canTakeBack() const { return editor->canTakeBack(); }
    bool takeForward() { return editor->takeForward(); }

    // Of the whole text.
    UIFont font() const;
    void setFont(const UIFont& font);
    UIColor textColor() const;
    void setTextColor(const UIColor& color);
    void setTextAlignment(NSTextAlignment alignment);
    // Of the letter that is typed next; they follow the caret.
    const TextAttributes& typingAttributes() const { return editor->typingAttributes(); }
    void setTypingAttributes(const TextAttributes& attributes) { editor->setTypingAttributes(attributes); }

    // In UTF-16 units.
    NSRange selectedRange() const { return editor->selectedRange(); }
    Affinity selectionAffinity() const { return editor->selectionAffinity(); }
    void setSelectedRange(NSRange range, Affinity affinity = Affinity::downstream);
    // For whoever shows the letters elsewhere and takes their touches.
    void follow(const TextSelectionGesture& gesture, const TextEditor::Places& places) {
        editor->follow(gesture, places);
    }
    // In the contents.
    CGRect caretRect(qsizetype index, Affinity affinity = Affinity::downstream) const;

    bool isEditable() const { return editor->style().isEditable; }
    void setEditable(bool isEditable);
    bool isSelectable() const { return selectable; }
    void setSelectable(bool isSelectable) { selectable = isSelectable; }

    // Between the edges and the text.
    const UIEdgeInsets& textContainerInset() const { return insets; }
    void setTextContainerInset(const UIEdgeInsets& insets);

    // Filters the entries of the menu and the keys.
    bool canPerformAction(UIEditAction action) const override { return editor->canPerform(action); }
    // Opens by the right button, or after a finger has selected something; also for the mouse, if it holds more than
    // what is suggested.
    Ref<UIMenu> editMenu(NSRange range, const UIMenuElements& suggested) override;
    bool offersMenu() const override { return true; }
    void showEditMenu(const UIView& source, const CGRect& about) { editor->showMenu(source, about); }
    bool openMenu(CGPoint point) override;

    bool canBecomeFirstResponder() const override { return isEditable() || isSelectable(); }
    bool becomeFirstResponder() override;
    bool resignFirstResponder() override;
    UITextInput* textInput() override { return isEditable() ? editor.get() : nullptr; }
    bool keyPressed(const UIKey& key) override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;

    void layoutSubviews() override;
    // Of the whole text, if it does not scroll.
    CGSize intrinsicContentSize() const override;
    double intrinsicHeight(double width) const override;
    CGSize sizeThatFits(CGSize size) const override;
    QString accessibilityValue() const override { return text(); }

protected:
    void didBecomeFirstResponder() override;
    void didResignFirstResponder() override;

private:
    bool editorShouldChange(NSRange range, const QString& replacement) override;
    NSAttributedString editorTyped(NSRange range, const NSAttributedString& shown) override;
    void editorDidChange() override;
    void editorDidChangeSelection() override;
    void editorNeedsLayout() override;
    double editorWidth() const override;

    void setLook(const TextAttributes& look);
    CGSize sizeWithin(double width) const;
    void touched(TextSelectionGesture& gesture);
    void selectOn(unsigned step);
    void bringCaretIntoView();
    bool openLink(CGPoint place);

    const Ref<TextEditor> editor;
    const Ref<TextSelectionGesture> selecting;
    UIEdgeInsets insets{8, 0, 8, 0};
    bool selectable = true;
    // With the next layout.
    bool followsCaret = false;
    // Tells a late beat that the mouse has moved since.
    unsigned latestStep = 0;
};
