#pragma once

#include "PathText/GlyphRun.h"
#include "platform/ui/UIGestureRecognizer.h"

class BlinkingView;
class CAShapeLayer;
class TextSelectionGesture;
class UILongPressGestureRecognizer;
class UIPanGestureRecognizer;
class UITextView;
class UIView;

// Caret, selection and touches of a text whose letters stand by themselves: along a shape, or as pictures. The text
// view with the keys lies beneath them and is not seen.
class LetterCaret final : public Object, public UIGestureRecognizerDelegate {
public:
    // `ground` is where the letters stand.
    LetterCaret(const Ref<UIView>& ground, const Ref<UITextView>& text);
    ~LetterCaret() override;

    // To be put beneath the letters.
    const Ref<CAShapeLayer> selectionLayer;
    // Takes the touches of `view`, which contains the ground, while there are letters to be touched.
    void takeTouches(UIView& view);
    void setEnabled(bool isEnabled);
    // The caret is as high as a letter. Along a shape the nearest place counts for a touch, else the nearest line comes
    // first.
    void setLetters(std::vector<PathBoxLocation> letters, double height, bool hasShape);
    void setTyping(bool isTyping);
    // After a change of the selection, and when the ground is seen at another scale.
    void update();
    double scale = 1;

    // By the right button, at a place on the ground. False if there are no letters to be touched.
    bool openMenu(CGPoint point);

    // A finger carries the caret after a hold. The mouse selects as in every text.
    bool shouldReceiveTouch(const UIGestureRecognizer& gesture, const UITouch& touch) override;

private:
    struct Position {
        CGPoint center;
        double angle = 0;
        // Before this letter, or behind the one before it: at the break of a line these are two places.
        int index = 0;
        bool isBehind = false;
    };

    Position position(int index, bool isBehind) const;
    Position nearest(CGPoint point) const;
    Position selected() const;
    // In the units of the text view.
    qsizetype placeInText(const Position& position) const;
    // Of the letter that is nearest.
    qsizetype letterAt(CGPoint point) const;
    void place(UIView& caret, const Position& position) const;
    void select(const Position& position);

    void longPressGesture(UILongPressGestureRecognizer& press);
    void panGesture(UIPanGestureRecognizer& pan);
    void selectGesture(TextSelectionGesture& gesture);

    const Ref<UIView> ground;
    const Ref<UITextView> text;
    const Ref<BlinkingView> caret;
    // Where the caret will stand that is being dragged.
    const Ref<UIView> shadowCaret;
    std::vector<Ref<UIGestureRecognizer>> gestures;
    std::vector<PathBoxLocation> letters;
    double height = 0;
    bool hasShape = false;
    bool isEnabled = true;
    bool isTyping = false;
};
