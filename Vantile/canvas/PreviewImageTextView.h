#pragma once

#include "Vantile/rendering/PreviewCalligraphyTextView.h"

#include <vector>

class BlinkingView;
class UILongPressGestureRecognizer;
class UITapGestureRecognizer;
struct PathBoxLocation;

// A text in letters that are pictures, as it is typed. Each letter is a view, and so is the caret; the text view with
// the keys and the selection lies beneath and is not seen.
class PreviewImageTextView final : public PreviewCalligraphyTextView {
public:
    // The font must be an image font.
    explicit PreviewImageTextView(const Ref<EditorPreviewModel>& model);
    ~PreviewImageTextView() override;

    // Of the longest line with its margins, if lines break by themselves.
    static constexpr double pageWidth = 1375;

    CGSize contentSize() const override;
    bool textViewShouldBeginEditing(UITextView& view) override;
    bool textViewShouldChangeText(UITextView& view, NSRange range, const QString& replacement) override;
    void textViewDidEndEditing(UITextView& view) override;
    void textViewDidChangeSelection(UITextView& view) override;

protected:
    void bindModel() override;
    double referenceWidth() const override { return pageWidth; }
    void updateTextViewSize() override;
    void updatePathText() override {}
    void updateTextBackground() override;
    void layoutContent() override;

private:
    struct CaretPosition {
        CGPoint center;
        double angle = 0;
        // Before this letter, or behind the one before it: at the break of a line these are two places.
        int index = 0;
        bool isBehind = false;
    };

    bool canDraw(const NSAttributedString& text) const;
    void rebuildLetterViews(const NSAttributedString& text);
    CaretPosition caretPosition(int index, bool isBehind) const;
    CaretPosition nearestCaretPosition(CGPoint point) const;
    CaretPosition selectedPosition() const;
    // With the plate behind selected letters.
    void updateCaret();
    void select(const CaretPosition& position);
    // In the units of the text view.
    qsizetype placeInText(const CaretPosition& position) const;
    void place(UIView& caret, const CaretPosition& position) const;

    void longPressGesture(UILongPressGestureRecognizer& press);
    void viewPressed(UITapGestureRecognizer& tap);
    void panGesture(UIPanGestureRecognizer& pan);

    const Ref<CAShapeLayer> selectionLayer;
    const Ref<UIView> lettersView = make<UIView>();
    const Ref<BlinkingView> caretView;
    // Where the caret will stand that is being dragged.
    const Ref<UIView> shadowCaretView = make<UIView>();
    std::vector<PathBoxLocation> viewPositions;
};
