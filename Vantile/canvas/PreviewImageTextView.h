#pragma once

#include "Vantile/rendering/PreviewCalligraphyTextView.h"

// A text in letters that are pictures, as it is typed. Each letter is a view; the text view with the keys and the
// selection lies beneath and is not seen.
class PreviewImageTextView final : public PreviewCalligraphyTextView {
public:
    // The font must be an image font.
    explicit PreviewImageTextView(const Ref<EditorPreviewModel>& model);
    ~PreviewImageTextView() override;

    // Of the longest line with its margins, if lines break by themselves.
    static constexpr double pageWidth = 1375;

    CGSize contentSize() const override;
    bool textViewShouldChangeText(UITextView& view, NSRange range, const QString& replacement) override;

protected:
    void bindModel() override;
    double referenceWidth() const override { return pageWidth; }
    void updateTextViewSize() override;
    void updatePathText() override {}
    void updateTextBackground() override;

private:
    bool canDraw(const NSAttributedString& text) const;
    void rebuildLetterViews(const NSAttributedString& text);

    const Ref<UIView> lettersView = make<UIView>();
};
