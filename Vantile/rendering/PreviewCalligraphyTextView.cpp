#include "Vantile/rendering/PreviewCalligraphyTextView.h"

#include "PathText/PathTextView.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/ImageCreator.h"
#include "Vantile/rendering/LetterCaret.h"
#include "Vantile/rendering/StyledText.h"
#include "Vantile/rendering/makeImageCreator.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"

using namespace Qt::StringLiterals;

namespace {

// Of letters, for fonts with outlines and for those made of pictures.
constexpr double textSize = 75, pictureSize = 200;
constexpr double largestLetters = 80;
// In letters: how wide the page is on which lines break.
constexpr double pageWidth = 6.25;
constexpr double placeholderHeight = 100, placeholderFontSize = 40;
constexpr double touchMargin = 20;
constexpr double clearButtonRadius = 14;

Ref<TextFontModel> textModel(const Font& font) {
    return as<TextFontModel>(font.font.get());
}

// New texts get the colour that was last chosen for their font.
std::function<void()> tinting(const Ref<Font>& font, const std::optional<Gradient>& color) {
    return [font, color] {
        font->tintColor = color;
        if (const Ref<ItemModel> entry = font->itemModel()) entry->saveTintColor(color);
    };
}

} // namespace

PreviewCalligraphyTextView::PreviewCalligraphyTextView(const Ref<EditorPreviewModel>& model, bool observeTransform)
    : PreviewContentView(model, observeTransform)
    , automaticFontSize(textModel(*as<Font>(model->item.get())) ? textSize : pictureSize)
    , minimumScale(largestLetters / automaticFontSize)
    , tightTextView(make<PathTextView>(NSAttributedString(), CGPath(), CGRect()))
    , clearButton(make<UIButton>(CGRect(0, 0, 44, 44)))
    , placeholderLabel(make<UILabel>())
    , generator(makeImageCreator(as<Font>(model->item.get())))
    , font(generator->font)
    , settings(model->additionalInfo) {
    generator->mappingLetterSize = automaticFontSize;
}

PreviewCalligraphyTextView::~PreviewCalligraphyTextView() = default;

void PreviewCalligraphyTextView::bindModel() {
    contentLayer = textBackgroundView->layer();
    textBackgroundView->layer()->insertSublayer(textBackgroundLayer, 0);
    addSubview(textBackgroundView);

    textView->caretDelegate = this;
    textView->delegate = this;
    textView->setBackgroundColor(UIColor::clear());
    textView->setClipsToBounds(false);
    textView->setScrollEnabled(false);
    textView->setAccessibilityLabel(localized("text.written"));
    textBackgroundView->addSubview(textView);
    tightTextView->setHidden(true);
    textBackgroundView->addSubview(tightTextView);
    letterCaret = make<LetterCaret>(textBackgroundView, textView);
    letterCaret->takeTouches(*this);
    textBackgroundView->layer()->insertSublayer(letterCaret->selectionLayer, 1);

    const CGSize size = bounds().size;
    placeholderLabel->setFrame({16, (size.height - placeholderHeight) / 2, size.width - 32, placeholderHeight});
    placeholderLabel->setAutoresizingMask(UIViewAutoresizing::flexibleWidth | UIViewAutoresizing::flexibleTopMargin |
                                          UIViewAutoresizing::flexibleBottomMargin);
    placeholderLabel->setText(localized("generation.placeholder_text"));
    placeholderLabel->setTextColor(UIColor::gray(2.0 / 3));
    placeholderLabel->setTextAlignment(NSTextAlignment::center);
    placeholderLabel->setAdjustsFontSizeToFitWidth(true);
    placeholderLabel->setAllowsDefaultTighteningForTruncation(true);
    placeholderLabel->setMinimumScaleFactor(0.5);
    addSubview(placeholderLabel);

    clearButton->setImage(UIImage::named(u"iconTextClear"_s));
    clearButton->setAccessibilityLabel(localized("text.clear"));
    clearButton->setHidden(true);
    clearButton->on(UIControlEvents::touchUpInside,
                    weakly(this, [](PreviewCalligraphyTextView& self) { self.clearText(); }));
    addSubview(clearButton);

    follow({settings->fontSize, settings->automaticFontSize}, [this] { fontSizeDidChange(); });
    follow({settings->currentText}, [this] { textDidChange(); });
    follow({settings->pathInfo, settings->textBackgroundInfo}, [this] {
        generator->pathInfo = settings->pathInfo;
        generator->textBackgroundInfo = settings->textBackgroundInfo;
        // Gradients run over another area then.
        restyle();
    });
    follow({settings->textCase, settings->attributes, font->tintColor, font->alignment, font->lineSpacing,
            font->letterSpacing},
           [this] {
               if (!isWriting) reloadTextStyle();
           });
    // Another colour of the whole text is taken back in its turn among the letters.
    colorWatch = font->tintColor.sink([this](const std::optional<Gradient>& next) {
        if (next != font->tintColor.get()) textView->addStep(tinting(font, font->tintColor), tinting(font, next));
    });
    PreviewContentView::bindModel();
}

// The text

double PreviewCalligraphyTextView::editingFontSize() const {
    return settings->automaticFontSize ? automaticFontSize : settings->fontSize * automaticFontSize;
}

NSAttributedString PreviewCalligraphyTextView::shownText() const {
    return cased(attributedText(*settings, *generator, generator->letterSize), settings->textCase);
}

void PreviewCalligraphyTextView::fontSizeDidChange() {
    generator->isAutomatic = settings->automaticFontSize;
    generator->letterSize = editingFontSize();
    const double inset = generator->textInset();
    textView->setTextContainerInset({inset, inset, inset, inset});
    restyle();
}

void PreviewCalligraphyTextView::textDidChange() {
    const bool isEmpty = settings->currentText->isEmpty();
    placeholderLabel->setHidden(!isEmpty);
    clearButton->setHidden(isEmpty || !textView->isFirstResponder());
    if (isEmpty || textView->isFirstResponder()) setShowOutline(!isEmpty);
    if (!isWriting) restyle();
}

void PreviewCalligraphyTextView::reloadTextStyle() {
    generator->clearCache();
    const auto outlines = textModel(*generator->font);
    const auto named =
        outlines && outlines->fontName ? UIFont::named(*outlines->fontName, placeholderFontSize) : std::nullopt;
    placeholderLabel->setFont(named.value_or(UIFont::system(placeholderFontSize)));
    textView->setTypingAttributes(textAttributes(*settings, *generator, generator->letterSize));
    restyle();
}

void PreviewCalligraphyTextView::restyle() {
    NSRange selected = textView->selectedRange();
    const auto affinity = textView->selectionAffinity();
    const QString typed = settings->currentText, before = textView->text();
    const NSAttributedString text = shownText();
    const TextCase now = settings->textCase, last = std::exchange(shownCase, now);
    if (now != last && before == cased(typed, last)) {
        const NSRange part = typedRange(typed, last, before, selected);
        selected = {cased(typed.first(part.location), now).size(),
                    cased(typed.mid(part.location, part.length), now).size()};
    } else {
        // A capital may take more room than the letter that was typed.
        selected.location += text.length() - before.size();
    }
    textView->setAttributedText(text);
    textView->setSelectedRange(selected, affinity);
    textLayoutDidChange();
}

void PreviewCalligraphyTextView::write(const std::function<void()>& change) {
    isWriting = true;
    change();
    isWriting = false;
}

// Layout

void PreviewCalligraphyTextView::textLayoutDidChange() {
    updateTextViewSize();
    updatePathText();
    updateTextBackground();
    layoutContent();
}

const UIView& PreviewCalligraphyTextView::visibleText() const {
    return textView->isHidden() ? static_cast<const UIView&>(*tightTextView) : *textView;
}

void PreviewCalligraphyTextView::updateTextViewSize() {
    const NSAttributedString& text = textView->attributedText();
    const double inset = generator->textInset();
    CGSize size = generator->usedTextRect(text).size;
    size = {size.width + 2 * inset, size.height + 2 * inset};
    if (text.isEmpty()) size.height = placeholderHeight * automaticFontSize / 60;
    textView->widestText = settings->automaticFontSize ? TextLayoutOptions::unlimited : pageWidth * automaticFontSize;
    textView->setBounds({{}, size});
}

void PreviewCalligraphyTextView::updatePathText() {
    // Without letters there is no shape, but there is a caret. Letters that are still composed are seen in a row.
    const UITextInput* input = textView->textInput();
    const bool hasShape =
        settings->pathInfo->isActive() && !textView->attributedText().isEmpty() && !(input && input->hasMarkedText());
    textView->setHidden(hasShape);
    tightTextView->setHidden(!hasShape);
    letterCaret->setEnabled(hasShape);
    if (!hasShape) return;
    const NSAttributedString text = generator->prepareText(textView->attributedText());
    const auto path = settings->pathInfo->pathIn({0, 0, generator->textWidth(text), generator->lineHeight()});
    tightTextView->setPath(path.value_or(CGPath()));
    tightTextView->setText(text);
    const CGRect bounds = tightTextView->textBounds();
    const double inset = generator->textInset();
    const CGRect place = bounds.isNull() ? CGRect() : bounds.insetBy(-inset, -inset);
    tightTextView->setBounds(place);
    std::vector<PathBoxLocation> letters = tightTextView->boxLocations();
    for (PathBoxLocation& letter : letters)
        letter.frame = letter.frame.offsetBy(-place.minX(), -place.minY());
    letterCaret->setLetters(std::move(letters), generator->letterSize, true);
}

void PreviewCalligraphyTextView::updateTextBackground() {
    const NSAttributedString& text = textView->attributedText();
    const Gradient& color = settings->textBackgroundInfo->color;
    textBackgroundLayer->setHidden(text.isEmpty() || color.isClear());
    if (textBackgroundLayer->isHidden()) return;
    textBackgroundLayer->setBounds({{}, generator->usedTextRect(text).size});
    textBackgroundLayer->setPath(generator->textPlate(generator->lineRects(text)));
    textBackgroundLayer->setFillColor(color.color);
}

double PreviewCalligraphyTextView::referenceWidth() const {
    return pageWidth * automaticFontSize;
}

void PreviewCalligraphyTextView::setLetterScale(double scale) {
    letterScale = scale;
    layoutContent();
}

double PreviewCalligraphyTextView::scaleOf(CGSize text, double page) const {
    const CGSize room = bounds().size;
    return std::min({letterScale * room.width / page, room.width / text.width, room.height / text.height});
}

void PreviewCalligraphyTextView::layoutContent() {
    const CGSize size = visibleText().bounds().size;
    const double scale = std::min(minimumScale, scaleOf(size, referenceWidth()));

    textBackgroundView->setTransform({});
    textBackgroundView->setBounds({{}, size});
    textBackgroundView->setCenter(::center(bounds()));
    textBackgroundView->setTransform(CGAffineTransform::scale(scale, scale));
    const CGPoint middle{size.width / 2, size.height / 2};
    textView->setCenter(middle);
    tightTextView->setCenter(middle);
    textBackgroundLayer->setPosition(middle);
    letterCaret->scale = scale;
    letterCaret->update();
    layoutBorder(textBackgroundView->frame());
}

void PreviewCalligraphyTextView::layoutBorder(const CGRect& frame) {
    borderImageView->setFrame(frame);
    updateBorder();
    const auto scaled = transformLayer ? transformLayer : layer();
    const auto scale = decomposed(scaled->transform()).scale;
    // A text as wide as the page has it at the edge, not beyond.
    clearButton->setCenter({std::min(frame.maxX(), bounds().maxX() - clearButtonRadius), frame.minY()});
    clearButton->setTransform(CGAffineTransform::scale(1 / scale[0], 1 / scale[1]));
}

void PreviewCalligraphyTextView::setFrame(const CGRect& frame) {
    PreviewContentView::setFrame(frame);
    layoutContent();
}

void PreviewCalligraphyTextView::setBounds(const CGRect& bounds) {
    PreviewContentView::setBounds(bounds);
    layoutContent();
}

void PreviewCalligraphyTextView::updateBorder() {
    PreviewContentView::updateBorder();
    bringSubviewToFront(clearButton);
}

CGSize PreviewCalligraphyTextView::contentSize() const {
    const double cell = generator->mappingLetterSize, letters = generator->letterSize;
    generator->mappingLetterSize = pictureSize;
    generator->letterSize = pictureSize * settings->fontSize;
    const NSAttributedString text = measuringText(*settings, *font, generator->letterSize);
    const CGSize size = generator->usedTextRect(text).size;
    const double margins = 2 * generator->textInset();
    generator->mappingLetterSize = cell;
    generator->letterSize = letters;
    return {size.width + margins, size.height + margins};
}

// The mouse is exact, and the next text may stand close below.
bool PreviewCalligraphyTextView::pointInside(CGPoint point) const {
    const double margin = UIScreen::main().isWide() ? 0 : touchMargin;
    const auto isSeenThere = [point](const UIView& part) { return !part.isHidden() && part.frame().contains(point); };
    return borderImageView->frame().insetBy(-margin, -margin).contains(point) || isSeenThere(*placeholderLabel) ||
           isSeenThere(*clearButton);
}

// Editing

void PreviewCalligraphyTextView::beginEditing() {
    textView->becomeFirstResponder();
}

void PreviewCalligraphyTextView::endEditing() {
    textView->resignFirstResponder();
}

bool PreviewCalligraphyTextView::textViewShouldBeginEditing(UITextView&) {
    model->modelChangeState = EditorPreviewModelState::editing;
    typing = model->modelChangeState.afterChange(
        [this] { MainLoop::atEndOfTurn(weakly(this, [](PreviewCalligraphyTextView& self) { self.goOnTyping(); })); });
    const bool isEmpty = settings->currentText->isEmpty();
    clearButton->setHidden(isEmpty);
    setShowOutline(!isEmpty);
    letterCaret->setTyping(true);
    return true;
}

// Whoever has changed the font or the size of the letters meanwhile has ended a step.
void PreviewCalligraphyTextView::goOnTyping() {
    if (!textView->isFirstResponder() || model->modelChangeState != EditorPreviewModelState::none) return;
    model->completeImage();
    model->modelChangeState = EditorPreviewModelState::editing;
}

void PreviewCalligraphyTextView::textViewDidEndEditing(UITextView&) {
    letterCaret->setTyping(false);
    typing = {};
    model->modelChangeState = EditorPreviewModelState::finished;
    clearButton->setHidden(true);
}

// The letters go into the element as they are typed, whatever case is shown.
bool PreviewCalligraphyTextView::textViewShouldChangeText(UITextView&, NSRange range, const QString& replacement) {
    QString typed = settings->currentText;
    // A second Return on a font, which the first has opened, would begin with a line that nobody sees.
    if (typed.isEmpty() && replacement == u"\n") return false;
    const NSRange part = typedRange(typed, settings->textCase, textView->text(), range).clipped({0, typed.size()});
    typed.replace(part.location, part.length, replacement);
    write([&] { settings->currentText = typed; });
    return true;
}

NSAttributedString PreviewCalligraphyTextView::textViewTyped(UITextView&, NSRange range,
                                                             const NSAttributedString& shown) {
    if (settings->textCase == TextCase::normal) return shown;
    const NSRange part = typedRange(settings->currentText, settings->textCase, textView->text(), range);
    const auto typed = attributedText(*settings, *generator, generator->letterSize).substring(part);
    // Each step counts the letters that it finds.
    return typed.length() == shown.length() ? typed : shown;
}

void PreviewCalligraphyTextView::textViewDidChange(UITextView&) {
    syncAttributesToModel();
    restyle();
}

void PreviewCalligraphyTextView::textViewDidChangeSelection(UITextView&) {
    letterCaret->update();
    if (selectionChanged) selectionChanged();
}

bool PreviewCalligraphyTextView::openMenu(CGPoint point) {
    return PreviewContentView::openMenu(point) || letterCaret->openMenu(textBackgroundView->convertFrom(this, point));
}

void PreviewCalligraphyTextView::clearText() {
    const auto before = settings->copy(false);
    textView->clear();
    cleared = before;
}

bool PreviewCalligraphyTextView::restoreClearedText() {
    const auto before = std::exchange(cleared, nullptr);
    if (!before || !settings->currentText->isEmpty()) return false;
    settings->attributes = before->attributes.get();
    settings->currentText = before->currentText.get();
    return true;
}

bool PreviewCalligraphyTextView::hasSelectedPart() const {
    const NSRange selected = textView->selectedRange();
    return !textView->hasOneLook && !selected.isEmpty() && selected.length < textView->text().size();
}

template <class Look>
std::optional<Look> PreviewCalligraphyTextView::lookOfSelection() const {
    if (!hasSelectedPart()) return std::nullopt;
    const NSRange selected =
        typedRange(settings->currentText, settings->textCase, textView->text(), textView->selectedRange());
    for (const ItemTextAttributes& part : settings->attributes.get()) {
        const auto* own = std::get_if<Look>(&part.value);
        if (own && part.range.contains(selected.location)) return *own;
    }
    return std::nullopt;
}

std::optional<Gradient> PreviewCalligraphyTextView::selectedColor() const {
    const auto own = lookOfSelection<Gradient>();
    return own ? own : font->tintColor.get();
}

Ref<FontModel> PreviewCalligraphyTextView::selectedFont() const {
    const auto own = lookOfSelection<Ref<TextFontModel>>();
    return own ? Ref<FontModel>(*own) : font->font.get();
}

void PreviewCalligraphyTextView::applyToSelection(const TextAttributes& look) {
    const auto giving = [settings = settings](const std::vector<ItemTextAttributes>& parts) {
        return [settings, parts] { settings->attributes = parts; };
    };
    const std::vector<ItemTextAttributes> before = settings->attributes;
    const NSRange selected = textView->selectedRange();
    NSAttributedString text = textView->attributedText();
    text.addAttributes(look, selected);
    textView->setAttributedText(text);
    textView->setSelectedRange(selected);
    syncAttributesToModel();
    restyle();
    // The look that they have anyway is no step.
    if (settings->attributes.get() != before) textView->addStep(giving(before), giving(settings->attributes));
}

void PreviewCalligraphyTextView::applyFont(const Ref<TextFontModel>& chosen) {
    const auto outlines = chosen ? chosen : textModel(*font);
    if (!outlines) return;
    const double size = generator->letterSize;
    const auto named = outlines->fontName ? UIFont::named(*outlines->fontName, size) : std::nullopt;
    applyToSelection({.font = named.value_or(UIFont::system(size))});
}

void PreviewCalligraphyTextView::applyColor(const std::optional<Gradient>& chosen) {
    const auto color = chosen ? chosen : font->tintColor.get();
    applyToSelection(
        {.foregroundColor = color ? gradientPatternColor(color->type, color->color, {0, 0, 1, 1}) : UIColor::white()});
}

void PreviewCalligraphyTextView::composingDidChange() {
    if (!settings->pathInfo->isActive()) return;
    updatePathText();
    layoutContent();
}

// What differs from the look of the whole text, in the places of the letters as typed.
void PreviewCalligraphyTextView::syncAttributesToModel() {
    const NSAttributedString& text = textView->attributedText();
    const auto typed = [&](NSRange shown) {
        return typedRange(settings->currentText, settings->textCase, text.string(), shown);
    };
    std::vector<ItemTextAttributes> parts;

    const Gradient usual = font->tintColor.get().value_or(Gradient(UIColor::white()));
    for (const auto& [range, color] : text.runs(&TextAttributes::foregroundColor)) {
        if (const Gradient own = gradientOf(color); own != usual) parts.push_back({typed(range), own});
    }
    const QString usualFont = font->textAttributes(generator->letterSize).font->fontName();
    const auto& known = TextFontModel::registeredFonts();
    for (const auto& [range, own] : text.runs(&TextAttributes::font)) {
        const auto found = known.find(own.fontName());
        if (found == known.end() || own.fontName() == usualFont) continue;
        parts.push_back({typed(range), found->second});
    }
    // Fonts that the catalogue lacks do not show, but may come back.
    for (const ItemTextAttributes& part : settings->attributes.get()) {
        if (std::holds_alternative<QString>(part.value)) parts.push_back(part);
    }
    write([&] { settings->attributes = parts; });
}
