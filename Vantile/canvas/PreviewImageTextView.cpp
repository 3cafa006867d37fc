#include "Vantile/canvas/PreviewImageTextView.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamComponents/BlinkingView.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/GestureStates.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/AnimatedImageCreator.h"
#include "Vantile/rendering/StaticImageCreator.h"
#include "Vantile/rendering/StyledText.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <cmath>

namespace {

// In parts of a letter's cell.
constexpr double caretHeight = 0.9;
// Between two letters that are selected.
constexpr double widestGap = 0.06;
// On the screen.
constexpr double caretWidth = 2.4;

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
    view->setFrame(box.frame);
    view->setTransform(CGAffineTransform::rotation(box.angle));
    return view;
}

} // namespace

PreviewImageTextView::PreviewImageTextView(const Ref<EditorPreviewModel>& model)
    : PreviewCalligraphyTextView(model, false)
    , selectionLayer(make<CAShapeLayer>())
    , caretView(make<BlinkingView>()) {}

PreviewImageTextView::~PreviewImageTextView() = default;

void PreviewImageTextView::bindModel() {
    if (const auto letters = as<StaticImageCreator>(generator)) letters->readSheetSoon();
    textView->setAlpha(0);
    textBackgroundView->layer()->insertSublayer(selectionLayer, 0);
    selectionLayer->setFillColor(UIColor::named(QStringLiteral("textIndicatorColor")).withAlphaComponent(0.3));
    textBackgroundView->addSubview(lettersView);
    caretView->setColor(UIColor::named(QStringLiteral("textIndicatorColor")));
    shadowCaretView->setBackgroundColor({30 / 255.0, 31 / 255.0, 32 / 255.0});
    for (const Ref<UIView>& caret : {shadowCaretView, Ref<UIView>(caretView)}) {
        caret->setHidden(true);
        lettersView->addSubview(caret);
    }
    PreviewCalligraphyTextView::bindModel();
    textView->hasOneLook = true;

    const auto press = make<UILongPressGestureRecognizer>(this, &PreviewImageTextView::longPressGesture);
    press->minimumPressDuration = 0.2;
    addGestureRecognizer(press);
    const auto tap = make<UITapGestureRecognizer>(this, &PreviewImageTextView::viewPressed);
    tap->requireToFail(press);
    addGestureRecognizer(tap);
    addGestureRecognizer(make<UIPanGestureRecognizer>(this, &PreviewImageTextView::panGesture));
}

// Letters

CGSize PreviewImageTextView::contentSize() const {
    const double letters = generator->letterSize;
    const ItemAdditionalInfo& settings = *model->additionalInfo.get();
    generator->letterSize = automaticFontSize * settings.fontSize;
    generator->layoutPathText(
        cased(measuringText(settings, *generator->font, generator->letterSize), settings.textCase));
    const CGSize size = padded(*generator).size;
    generator->letterSize = letters;
    return size;
}

bool PreviewImageTextView::canDraw(const NSAttributedString& text) const {
    const auto compared = [](QString letters) { return letters.replace(u'\n', u' ').toUpper(); };
    return compared(generator->prepareText(text).string()) == compared(text.string());
}

// What cannot be seen would be in the way for ever.
bool PreviewImageTextView::textViewShouldChangeText(UITextView& view, NSRange range, const QString& replacement) {
    if (canDraw(NSAttributedString(replacement)))
        return PreviewCalligraphyTextView::textViewShouldChangeText(view, range, replacement);
    OrvaneAlert(QStringLiteral("generation.sorry"),
                localized(QStringLiteral("generation.support_text")) + u' ' + generator->model->letters)
        .cancelAction(QStringLiteral("common.ok_button"))
        .show();
    return false;
}

void PreviewImageTextView::updateTextViewSize() {
    rebuildLetterViews(textView->attributedText());
}

void PreviewImageTextView::rebuildLetterViews(const NSAttributedString& text) {
    const auto old = lettersView->subviews();
    for (const auto& view : old) {
        if (view != caretView && view != shadowCaretView) view->removeFromSuperview();
    }
    viewPositions = generator->layoutPathText(text);
    CGRect bounds = padded(*generator);
    // Room for the caret of an empty text.
    bounds = centered({0, 0, bounds.width(), std::max(bounds.height(), generator->letterSize)}, ::center(bounds));
    textView->setBounds({{}, bounds.size});
    lettersView->setFrame({{}, bounds.size});

    // Where letters overlap, the later one lies on top, unless the font wants it the other way round.
    const bool isReverse = as<ImageFontModel>(generator->model)->reverse;
    std::size_t above = 0;
    for (PathBoxLocation& box : viewPositions) {
        box.frame = box.frame.offsetBy(-bounds.minX(), -bounds.minY());
        box.trueWidth = generator->letterWidth(box.letter) * generator->letterSize / generator->mappingLetterSize;
        if (!box.frame.isEmpty()) lettersView->insertSubview(letterView(*generator, box), isReverse ? 0 : above++);
    }
}

void PreviewImageTextView::updateTextBackground() {
    const NSAttributedString& text = textView->attributedText();
    const Gradient& color = generator->textBackgroundInfo.color;
    textBackgroundLayer->setHidden(text.isEmpty() || color.isClear());
    if (textBackgroundLayer->isHidden()) return;
    textBackgroundLayer->setPath(generator->textPlate(generator->lineRects(text)));
    textBackgroundLayer->setBounds(generator->layoutManager().textBounds());
    textBackgroundLayer->setFillColor(color.color);
}

void PreviewImageTextView::layoutContent() {
    PreviewCalligraphyTextView::layoutContent();
    updateCaret();
}

// The caret

PreviewImageTextView::CaretPosition PreviewImageTextView::caretPosition(int index, bool isBehind) const {
    const auto beside = [&](const PathBoxLocation& letter, double side) {
        const double way = side * letter.trueWidth / 2;
        return CaretPosition{::center(letter.frame) +
                                 CGPoint{way * std::cos(letter.angle), way * std::sin(letter.angle)},
                             letter.angle, index, isBehind};
    };
    const int count = int(viewPositions.size());
    if (count == 0) return {::center(lettersView->bounds())};
    if (index <= 0) return beside(viewPositions.front(), -1);
    const PathBoxLocation& before = viewPositions[std::size_t(std::min(index, count) - 1)];
    const auto* next = index < count ? &viewPositions[std::size_t(index)] : nullptr;
    const bool isAfterBreak = before.frame.width() == 0;
    if (next && next->frame.width() > 0 && (isAfterBreak || !isBehind)) return beside(*next, -1);
    return beside(before, 1);
}

// Along a shape the nearest place counts, else the nearest line and then the place in it.
PreviewImageTextView::CaretPosition PreviewImageTextView::nearestCaretPosition(CGPoint point) const {
    const bool hasShape = generator->pathInfo->isActive();
    CaretPosition nearest = caretPosition(0, false);
    const auto isNearer = [&](const CaretPosition& one) {
        if (hasShape) return distance(one.center, point) < distance(nearest.center, point);
        const auto way = [&](const CaretPosition& each) {
            return std::pair(std::abs(each.center.y - point.y), std::abs(each.center.x - point.x));
        };
        return way(one) < way(nearest);
    };
    for (int index = 1; index <= int(viewPositions.size()); ++index) {
        for (const bool isBehind : {false, true}) {
            if (const CaretPosition each = caretPosition(index, isBehind); isNearer(each)) nearest = each;
        }
    }
    return nearest;
}

// The text view counts the halves of letters such as emoji.
PreviewImageTextView::CaretPosition PreviewImageTextView::selectedPosition() const {
    qsizetype before = textView->selectedRange().location;
    int index = 0;
    for (; index < int(viewPositions.size()) && before > 0; ++index)
        before -= viewPositions[std::size_t(index)].letter.size();
    return caretPosition(index, textView->selectionAffinity() == UITextView::Affinity::upstream);
}

void PreviewImageTextView::place(UIView& caret, const CaretPosition& position) const {
    const double scale = textBackgroundView->transform().a;
    const double width = caretWidth / scale;
    caret.setBounds({0, 0, width, generator->letterSize * caretHeight});
    caret.layer()->setCornerRadius(width / 2);
    caret.setCenter(position.center);
    caret.setTransform(CGAffineTransform::rotation(position.angle));
}

void PreviewImageTextView::updateCaret() {
    place(*caretView, selectedPosition());
    const bool isTyping = textView->isFirstResponder();
    const NSRange selected = isTyping ? textView->selectedRange() : NSRange();
    if (isTyping) caretView->setHidden(!selected.isEmpty());

    CGPath path;
    qsizetype place = 0;
    for (const PathBoxLocation& letter : viewPositions) {
        if (selected.contains(place) && letter.trueWidth > 0) {
            const double height = generator->letterSize * caretHeight;
            const double width = letter.trueWidth + generator->letterSize * widestGap;
            const auto upright = CGPath::rect({-width / 2, -height / 2, width, height});
            const CGPoint middle = ::center(letter.frame);
            path.append(upright.applying(CGAffineTransform::rotation(letter.angle)
                                             .concatenating(CGAffineTransform::translation(middle.x, middle.y))));
        }
        place += letter.letter.size();
    }
    selectionLayer->setPath(path);
}

bool PreviewImageTextView::textViewShouldBeginEditing(UITextView& view) {
    caretView->setHidden(false);
    return PreviewCalligraphyTextView::textViewShouldBeginEditing(view);
}

void PreviewImageTextView::textViewDidEndEditing(UITextView& view) {
    caretView->setHidden(true);
    selectionLayer->setPath({});
    PreviewCalligraphyTextView::textViewDidEndEditing(view);
}

void PreviewImageTextView::textViewDidChangeSelection(UITextView&) {
    updateCaret();
}

// Fingers

void PreviewImageTextView::longPressGesture(UILongPressGestureRecognizer& press) {
    const CGPoint finger = press.locationIn(lettersView.get());
    const CaretPosition target = nearestCaretPosition(finger);
    if (hasBegun(press)) caretView->stopBlinkAnimation();
    if (!isOver(press)) {
        shadowCaretView->setHidden(false);
        place(*shadowCaretView, target);
        place(*caretView, {finger});
        return;
    }
    shadowCaretView->setHidden(true);
    UIView::animate(0.2, [&] { select(target); });
    caretView->startBlinkAnimation();
}

qsizetype PreviewImageTextView::placeInText(const CaretPosition& position) const {
    qsizetype units = 0;
    for (int index = 0; index < position.index; ++index)
        units += viewPositions[std::size_t(index)].letter.size();
    return units;
}

void PreviewImageTextView::select(const CaretPosition& position) {
    textView->setSelectedRange({placeInText(position), 0},
                               position.isBehind ? UITextView::Affinity::upstream : UITextView::Affinity::downstream);
    updateCaret();
}

// All letters on the way are selected.
void PreviewImageTextView::panGesture(UIPanGestureRecognizer& pan) {
    if (!textView->isFirstResponder()) return;
    const CGPoint finger = pan.locationIn(lettersView.get()), way = pan.translationIn(lettersView.get());
    const auto [first, last] =
        std::minmax({placeInText(nearestCaretPosition(finger - way)), placeInText(nearestCaretPosition(finger))});
    textView->setSelectedRange({first, last - first});
    updateCaret();
}

// The caret comes to the finger. Where it is already, it has a menu.
void PreviewImageTextView::viewPressed(UITapGestureRecognizer& tap) {
    if (!textView->isFirstResponder()) return beginEditing();
    const CaretPosition target = nearestCaretPosition(tap.locationIn(lettersView.get()));
    const CaretPosition current = selectedPosition();
    if (!caretView->isHidden() && target.index == current.index && target.center == current.center) {
        textView->showEditMenu(*caretView, caretView->bounds());
    } else {
        select(target);
    }
}
