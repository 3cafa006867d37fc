/*
 * Shows a text as pictures of its letters and keeps the unseen text view in step with them.
 * `updateTextViewSize` has `rebuildLetterViews` lay out the whole text anew and bring the text
 * view, the letters and the caret to the same bounds. `contentSize` measures with the same
 * `generator`, whose letter size and last layout are shared by the methods here. Typed text gets
 * in after `canDraw` has found that the font has pictures for it.
 */
#include "Vantile/canvas/PreviewImageTextView.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/AnimatedImageCreator.h"
#include "Vantile/rendering/LetterCaret.h"
#include "Vantile/rendering/StaticImageCreator.h"
#include "Vantile/rendering/StyledText.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// In parts of a letter's cell.
constexpr double caretHeight = 0.9;

// Reads the bounds of the last layout, so the text must have been laid out before. The negative
// inset makes them larger: 200 by 50 with an inset of 10 becomes 220 by 70.
CGRect padded(const ImageCreator& creator) {
    const double inset = creator.textInset();
    return creator.layoutManager().textBounds().insetBy(-inset, -inset);
}

Ref<UIView> letterView(ImageCreator& creator, const PathBoxLocation& box) {
    const auto view = make<ZqAnimatedImageView>();
    if (const auto* moving = dynamic_cast<const AnimatedImageCreator*>(&creator)) {
        view->setImage(moving->animatedLetterImage(box.letter));
    } else {
        view->setImage(make<UIImage>(creator.letterImage(box.letter)));
    }
    // The frame is set before the view is turned. On a turned view it would mean the box around
    // it, and the letter would get a wrong size.
    view->setFrame(box.frame);
    view->setTransform(CGAffineTransform::rotation(box.angle));
    return view;
}

} // namespace

PreviewImageTextView::PreviewImageTextView(const Ref<EditorPreviewModel>& model)
    : PreviewCalligraphyTextView(model, false) {}

PreviewImageTextView::~PreviewImageTextView() = default;

void PreviewImageTextView::bindModel() {
    if (const auto letters = as<StaticImageCreator>(generator)) letters->readSheetSoon();
    textView->setAlpha(0);
    textBackgroundView->insertSubview(lettersView, 0);
    PreviewCalligraphyTextView::bindModel();
    textView->hasOneLook = true;
}

// Letters

CGSize PreviewImageTextView::contentSize() const {
    // Measuring needs another letter size in the shared `generator`. The former one is put back at
    // the end, or the next letters would be built in the size that was measured.
    const double letters = generator->letterSize;
    const ItemAdditionalInfo& settings = *model->additionalInfo.get();
    generator->letterSize = automaticFontSize * settings.fontSize;
    generator->layoutPathText(measuringText(settings, *generator->font, generator->letterSize));
    const CGSize size = padded(*generator).size;
    generator->letterSize = letters;
    return size;
}

// Compares the text with what `prepareText` leaves of it. Capitals and line breaks do not count:
// "a" and "b" on two lines match "A B". A letter that was dropped makes the two differ.
bool PreviewImageTextView::canDraw(const NSAttributedString& text) const {
    const auto compared = [](QString letters) { return letters.replace(u'\n', u' ').toUpper(); };
    return compared(generator->prepareText(text).string()) == compared(text.string());
}

// What cannot be seen would be in the way for ever.
bool PreviewImageTextView::textViewShouldChangeText(UITextView& view, NSRange range, const QString& replacement) {
    // Looks at the new piece alone, not at the text around it.
    if (canDraw(NSAttributedString(replacement)))
        return PreviewCalligraphyTextView::textViewShouldChangeText(view, range, replacement);
    OrvaneAlert(u"generation.sorry"_s, localized("generation.support_text") + u' ' + generator->model->letters)
        .cancelAction(u"common.ok_button"_s)
        .show();
    return false;
}

void PreviewImageTextView::updateTextViewSize() {
    rebuildLetterViews(textView->attributedText());
}

void PreviewImageTextView::rebuildLetterViews(const NSAttributedString& text) {
    const auto old = lettersView->subviews();
    for (const auto& view : old)
        view->removeFromSuperview();
    // Has to come before `padded`, which reads the bounds of this layout.
    std::vector<PathBoxLocation> letters = generator->layoutPathText(text);
    CGRect bounds = padded(*generator);
    // Room for the caret of an empty text.
    bounds = centered({0, 0, bounds.width(), std::max(bounds.height(), generator->letterSize)}, ::center(bounds));
    textView->setBounds({{}, bounds.size});
    // Its own letters may be wider, but its lines, in which the keys move, are those of the pictures.
    const double beside = (bounds.width() - std::ceil(generator->usedTextRect(text).width()) - 1) / 2;
    // Leaves the lines one unit more than their rounded width, so that they do not break too
    // early. With 300 in all and 239.4 used, each side gets (300 - 240 - 1) / 2 = 29.5, and 241
    // remain.
    textView->setTextContainerInset({0, beside, 0, beside});
    lettersView->setFrame({{}, bounds.size});

    // Where letters overlap, the later one lies on top, unless the font wants it the other way round.
    const bool isReverse = as<ImageFontModel>(generator->model)->reverse;
    // Counts the views put in so far, so each goes on top of the last. In reverse each goes to the
    // bottom instead. A box with an empty frame gets no view and is not counted, but the caret
    // still hears of it.
    std::size_t above = 0;
    for (PathBoxLocation& box : letters) {
        // The layout may begin beside zero, while `lettersView` begins at it. With bounds from
        // -10, a letter at 5 moves to 15.
        box.frame = box.frame.offsetBy(-bounds.minX(), -bounds.minY());
        // Widths are measured at `mappingLetterSize`: 50 at a size of 100 becomes 20 at a size of
        // 40.
        box.trueWidth = generator->letterWidth(box.letter) * generator->letterSize / generator->mappingLetterSize;
        if (!box.frame.isEmpty()) lettersView->insertSubview(letterView(*generator, box), isReverse ? 0 : above++);
    }
    letterCaret->setLetters(std::move(letters), generator->letterSize * caretHeight, generator->pathInfo->isActive());
}

void PreviewImageTextView::updateTextBackground() {
    const NSAttributedString& text = textView->attributedText();
    const Gradient& color = generator->textBackgroundInfo.color;
    textBackgroundLayer->setHidden(text.isEmpty() || color.isClear());
    // Without text or colour there is no plate to work out.
    if (textBackgroundLayer->isHidden()) return;
    textBackgroundLayer->setPath(generator->textPlate(generator->lineRects(text)));
    // The bounds take over the origin of the layout, too, so the path can stay in its coordinates.
    textBackgroundLayer->setBounds(generator->layoutManager().textBounds());
    textBackgroundLayer->setFillColor(color.color);
}
