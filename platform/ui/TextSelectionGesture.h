#pragma once

#include "platform/ui/TextEditor.h"
#include "platform/ui/UIGestureRecognizer.h"

// A tap puts the caret, two select a word, three a paragraph. The mouse goes on selecting while it is held down. A
// finger that moves scrolls, but one that has rested selects words.
class TextSelectionGesture final : public UIGestureRecognizer {
public:
    using UIGestureRecognizer::UIGestureRecognizer;

    // Otherwise the mouse, too, scrolls until the text has the focus.
    bool selectsWithoutFocus = false;

    TextEditor::Unit unit() const { return TextEditor::Unit(taps - 1); }
    bool isMouse() const { return isByMouse; }
    // With Shift the selection goes on from where it was.
    bool extends() const { return hasShift; }
    bool isTap() const { return taps == 1 && place == latest; }
    // In the window.
    CGPoint start() const { return place; }
    CGPoint locationIn(const UIView* view) const override;

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void reset() override { ++attempt; }

private:
    int taps = 1;
    bool isByMouse = false;
    bool hasShift = false;
    CGPoint place, latest;
    double lifted = -1;
    // Tells a late time-out that its touch is over.
    unsigned attempt = 0;
};
