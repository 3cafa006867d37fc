#pragma once

#include "platform/ui/TextHistory.h"
#include "platform/ui/TextLines.h"
#include "platform/ui/UIEditAction.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UITextInput.h"
#include "platform/ui/UIView.h"

class CAShapeLayer;
class TextCaret;
class TextSelectionGesture;
struct UIKey;

// Whoever shows a text that can be edited.
class TextEditorHost {
public:
    // Asked once before each change that a person makes.
    virtual bool editorShouldChange(NSRange range, const QString& replacement) = 0;
    // What undo brings back of that part, where other letters are shown than were typed.
    virtual NSAttributedString editorTyped(NSRange /*range*/, const NSAttributedString& shown) { return shown; }
    virtual void editorDidChange() = 0;
    // Also when the program has changed it.
    virtual void editorDidChangeSelection() = 0;
    virtual void editorNeedsLayout() = 0;
    // Where lines break. A single line that is not being edited is cut off there instead.
    virtual double editorWidth() const = 0;
    virtual bool canPerformAction(UIEditAction action) const = 0;
    virtual Ref<UIMenu> editMenu(NSRange, const UIMenuElements& suggested) { return make<UIMenu>(suggested); }
    // Whether a menu that holds more than what is suggested comes by itself when a mouse has selected something.
    virtual bool offersMenu() const { return true; }

protected:
    ~TextEditorHost() = default;
};

// The inside of text views and text fields: lines, selection and caret, and all that keys, mouse, input methods and the
// clipboard do to them. The text begins at zero. Its host has the focus and takes the touches.
class TextEditor final : public UIView, public UITextInput {
public:
    using Position = TextLayout::Position;
    using Affinity = TextLayout::Affinity;

    struct Style {
        bool isMultiline = true;
        bool isEditable = true;
        // Shows dots. The letters stay out of the clipboard.
        bool isSecure = false;
        // Of letters that bring no look of their own.
        TextAttributes look = {};
        // A single line makes its letters smaller, down to this size, before they are cut off or scroll. 0 = never.
        double smallestSize = 0;
        // Ctrl with B, I and U makes the selected letters bold, italic or underlined, and takes that away again.
        bool allowsLooks = false;
    };

    TextEditor(TextEditorHost& host, const Style& style);
    ~TextEditor() override;

    const Style& style() const { return ownStyle; }
    void setStyle(const Style& style);

    // Without what an input method is still composing. Setting it puts the caret at the end.
    const NSAttributedString& text() const { return words; }
    void setText(const NSAttributedString& text);
    // Nothing is seen, either.
    bool isEmpty() const { return words.isEmpty() && marked.isEmpty(); }
    void addAttributes(const TextAttributes& attributes);
    // Of the letter that is typed next.
    const TextAttributes& typingAttributes() const { return typing; }
    void setTypingAttributes(const TextAttributes& attributes);

    NSRange selectedRange() const;
    Affinity selectionAffinity() const { return head.affinity; }
    void setSelectedRange(NSRange range, Affinity affinity = Affinity::downstream);

    const TextLayout& layout() const { return *sharedLayout(); }
    // Of the text with all its lines.
    CGSize size() const { return sizeOf(layout()); }
    CGSize sizeWithin(double width) const;
    CGRect caretRect(Position position) const;
    // Where the next letter will stand.
    CGRect caretRect() const;

    // With caret and selection.
    void setActive(bool isActive);
    // Tools beside it are about the selected letters, also while these have the keys.
    bool keepsMark = false;

    enum class Unit { letter, word, paragraph };
    void follow(const TextSelectionGesture& gesture);
    // What a point of the window means: the nearest caret, or the letter under it, of which the word is taken.
    using Places = std::function<Position(CGPoint point, Unit unit)>;
    // For a text whose letters are seen elsewhere. Opens no menu.
    void follow(const TextSelectionGesture& gesture, const Places& places);
    // By the right button, which puts the caret beside a letter that is not selected.
    void showMenuAt(CGPoint place);
    void showMenu(const UIView& source, const CGRect& about);
    // A page up or down.
    void moveBy(double height, bool selects);

    bool keyPressed(const UIKey& key) override;
    bool canPerform(UIEditAction action) const;
    void perform(UIEditAction action);

    void insertText(const QString& text) override;
    // As a person does.
    void replaceAll(const QString& text);
    // Something that was set beside the text is taken back in its turn among the letters.
    void addStep(std::function<void()> toBefore, std::function<void()> toAfter, const void* slider = nullptr);
    // Of an editor whose place it takes, with the same words.
    void takeHistory(TextEditor& former);
    void forgetHistory() { history.clear(); }
    bool canTakeBack() const { return history.canUndo(); }
    // One step that was taken back is done again. False if there is none.
    bool takeForward();
    void setMarkedText(const QString& text, NSRange selectedRange) override;
    bool hasMarkedText() const override { return !marked.isEmpty(); }
    bool isSecret() const override { return ownStyle.isSecure; }
    CGRect caretRectInWindow() const override;
    // What has been composed so far stays.
    void endComposing();
    // Whether that is what is being inserted, in place of what is typed or pasted.
    bool isInsertingComposedText() const { return isComposed; }

    void layoutSubviews() override;
    void tintColorDidChange() override { setNeedsLayout(); }

private:
    enum class Step { own, typing, none };

    std::shared_ptr<const TextLayout> sharedLayout() const;
    static CGSize sizeOf(const TextLayout& layout);
    NSAttributedString shownText() const;
    TextAttributes filled(const TextAttributes& attributes) const;
    CGPath selectionPath() const;
    void layoutChanged();

    bool change(NSRange range, const NSAttributedString& replacement, Step step);
    void erase(qsizetype to, Step step);
    void takeBack(bool isUndo);

    void select(qsizetype anchor, Position head);
    Position place(CGPoint point, Unit unit) const;
    void move(Position to, bool selects);
    void adoptLook();
    UIMenuElements suggestedActions();
    void offerOwnMenu();
    CGRect selectionBox() const;
    bool moveAcross(const UIKey& key);
    bool moveDown(const UIKey& key);
    bool shortcut(const UIKey& key);
    void changeLook(char16_t letter);
    // Of the line in which the caret stands.
    Position lineStart() const;
    Position lineEnd() const;
    const TextLine* caretLine() const;

    TextEditorHost& host;
    Style ownStyle;
    NSAttributedString words;
    TextAttributes typing;
    TextHistory history;
    bool isTakingBack = false;

    // The selection lies between the two, the caret at its head.
    qsizetype anchor = 0;
    Position head;
    // Where the caret would like to stand while it moves up and down.
    std::optional<double> column;
    // What the mouse took hold of; it stays selected while it moves on.
    std::optional<NSRange> held;

    // Not yet part of the text: takes the place of the selection.
    QString marked;
    NSRange markedSelection;
    bool isComposed = false;

    mutable double layoutWidth = 0;
    mutable std::shared_ptr<const TextLayout> latestLayout;
    bool active = false;
    TextLines lines;
    const Ref<CAShapeLayer> selectionLayer;
    const Ref<TextCaret> caret;
};
