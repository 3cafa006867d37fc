#pragma once

#include "Vantile/rendering/FastFontUpdateDelegate.h"
#include "Vantile/rendering/PreviewContentView.h"

#include <functional>

class Font;
class PreviewCalligraphyTextView;

// A text element that is typed in its place on the canvas, whatever kind of letters its font has.
class PreviewTextContainerView final : public PreviewContentView, public FastFontUpdateDelegate {
public:
    // A text whose size was chosen by hand may grow beyond the usual one.
    explicit PreviewTextContainerView(const Ref<EditorPreviewModel>& model, bool manuallyChanged = false);
    ~PreviewTextContainerView() override;

    const Ref<PreviewCalligraphyTextView>& textView() const { return inner; }
    // The page knows no steps of a text that is just being added: another font, size or side is taken back among its
    // letters.
    bool isNew = false;
    // Told of the same in a text that was there, before it changes.
    std::function<void()> lookWillChange;
    // That of the text view, whichever shows the letters.
    std::function<void()> selectionChanged;
    // What the text takes up of the view.
    CGSize textSize() const;
    // How much larger than usual letters are: so large as was said, as long as the text fits. `room` is the side of
    // this view in pages.
    double letterScale() const;
    // What they are smaller by than was said.
    double narrowing() const;
    void setLetterScale(double scale, double room);
    double room() const { return ownRoom; }
    // What the text took up of the page before it was typed. Only for those that keep the size of their letters.
    std::optional<CGRect> frameBefore;
    // Its size then, in widths of the page, and how far it has to stand beside its place for nothing to cover it. If it
    // had to go further since then, it stays there.
    CGSize sizeBefore;
    // That of the element's frame then. Another font changes it meanwhile, and moves its middle.
    double widthBefore = 0;
    double shiftBefore = 0;
    // Whether letters of another text are seen in that place of the window. They are meant there, unless this one has
    // letters, too.
    std::function<bool(CGPoint place)> showsOther;

    CGSize contentSize() const override;
    Ref<CALayer> animatedLayer() const override;
    Ref<CALayer> snapshotLayer() const override;
    void setShowOutline(bool showOutline) override;
    bool pointInside(CGPoint point) const override;
    void beginEditing() override;

    void updateAlignment(const std::optional<NSTextAlignment>& alignment) override;
    void updateTextCase(const std::optional<TextCase>& textCase) override;
    void updateLetterSpacing(double spacing) override;
    void updateLineSpacing(double spacing) override;

protected:
    void bindModel() override;
    void rebuildContent(const Ref<ItemIdentifiable>& item) override;

private:
    Ref<Font> font() const;
    bool hasPictureLetters() const;
    template <class Owner, class Look>
    Token watch(const Ref<Owner>& owner, Published<Look>& look, const void* slider = nullptr);
    void changeLook(std::function<void()> toBefore, std::function<void()> toAfter, const void* slider);
    // As wide as a line of the usual size may get.
    double pageWidth() const;

    const bool manuallyChanged;
    double ownRoom = 1, wantedScale = 1;
    Ref<PreviewCalligraphyTextView> inner;
    Tokens looks, looksOfFont;
};
