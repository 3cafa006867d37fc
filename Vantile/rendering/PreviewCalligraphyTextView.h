#pragma once

#include "Vantile/items/TextCase.h"
#include "Vantile/rendering/PasteTextView.h"
#include "Vantile/rendering/PreviewContentView.h"

class CAShapeLayer;
class Font;
class FontModel;
class ImageCreator;
class ItemAdditionalInfo;
class LetterCaret;
class NSAttributedString;
class PathTextView;
class UIButton;
class UILabel;

// The text of an element on the canvas, where it is typed, too. It is set once in letters of one size, and the whole
// block is scaled to the view: so its lines are those of the exported picture at every size.
class PreviewCalligraphyTextView : public PreviewContentView, public UITextViewDelegate, public CaretTextViewDelegate {
public:
    // The item of the element must be a font.
    PreviewCalligraphyTextView(const Ref<EditorPreviewModel>& model, bool observeTransform);
    ~PreviewCalligraphyTextView() override;

    // The size of letters for which the font is made.
    const double automaticFontSize;
    // How far the text may grow to fill the view.
    double minimumScale;
    // How much larger than usual letters are as long as all of them fit.
    void setLetterScale(double scale);
    // By how much a text of that size is scaled whose usual lines are as long as `page`.
    double scaleOf(CGSize text, double page) const;

    const Ref<PasteTextView> textView = make<PasteTextView>();
    // In its place while the text runs along a shape.
    const Ref<PathTextView> tightTextView;
    const Ref<UIButton> clearButton;
    const Ref<UILabel> placeholderLabel;

    CGSize contentSize() const override;
    Ref<CALayer> animatedLayer() const override { return textBackgroundView->layer(); }
    Ref<CALayer> snapshotLayer() const override { return textBackgroundView->layer(); }

    void beginEditing() override;
    void endEditing();
    void clearText();
    // Brings back what was cleared last, as long as the text is still empty. False if there is nothing.
    bool restoreClearedText();
    // Which can look different from the rest.
    bool hasSelectedPart() const;
    // Of its first letter, or of the text where no part is selected.
    std::optional<Gradient> selectedColor() const;
    Ref<FontModel> selectedFont() const;
    // Told often, also when the selected letters get another look.
    std::function<void()> selectionChanged;
    // For the selected letters.
    void applyFont(const Ref<TextFontModel>& font) override;
    void applyColor(const std::optional<Gradient>& color) override;
    void composingDidChange() override;
    // After a change of the font.
    void reloadTextStyle();

    void setFrame(const CGRect& frame) override;
    void setBounds(const CGRect& bounds) override;
    void updateBorder() override;
    bool pointInside(CGPoint point) const override;
    bool openMenu(CGPoint point) override;

    bool textViewShouldBeginEditing(UITextView& view) override;
    bool textViewShouldChangeText(UITextView& view, NSRange range, const QString& replacement) override;
    NSAttributedString textViewTyped(UITextView& view, NSRange range, const NSAttributedString& shown) override;
    void textViewDidChange(UITextView& view) override;
    void textViewDidChangeSelection(UITextView& view) override;
    void textViewDidEndEditing(UITextView& view) override;

protected:
    void bindModel() override;

    // All of these follow a change of the text; subclasses show it in other letters.
    virtual void updateTextViewSize();
    virtual void updatePathText();
    virtual void updateTextBackground();
    virtual void layoutContent();
    void layoutBorder(const CGRect& frame);
    // So much text fits into the width of the view.
    virtual double referenceWidth() const;

    const Ref<ImageCreator> generator;
    const Ref<UIView> textBackgroundView = make<UIView>();
    const Ref<CAShapeLayer> textBackgroundLayer = make<CAShapeLayer>();
    // For letters that stand where the text view has others.
    Ref<LetterCaret> letterCaret;

private:
    double editingFontSize() const;
    NSAttributedString shownText() const;
    const UIView& visibleText() const;

    void goOnTyping();
    void fontSizeDidChange();
    void textDidChange();
    void textLayoutDidChange();
    void restyle();
    void applyToSelection(const TextAttributes& look);
    template <class Look>
    std::optional<Look> lookOfSelection() const;
    void syncAttributesToModel();
    // Changes that the text view shows already.
    void write(const std::function<void()>& change);

    // Another one, if that of the element is missing.
    const Ref<Font> font;
    const Ref<ItemAdditionalInfo> settings;
    // Before all of it was cleared.
    Ref<ItemAdditionalInfo> cleared;
    bool isWriting = false;
    // As long as somebody does.
    Token typing;
    Token colorWatch;
    // Of the letters in the text view.
    TextCase shownCase = TextCase::normal;
    double letterScale = 1;
};
