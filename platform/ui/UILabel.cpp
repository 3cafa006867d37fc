/*
 * Lays out a label's text and hands it to the layer as a drawing. styled() merges the label's own
 * font, colours, shadow and alignment with the attributes of the text, and both measuring and
 * display start from its result, so they agree on the look. Setters that can change the size go
 * through set, which also invalidates the intrinsic size; those for colours, shadow and alignment
 * ask for a new display alone. display tries the text as it is, then tighter letters, then smaller
 * ones, as far as the settings allow.
 */
#include "platform/ui/UILabel.h"

#include "platform/layers/TextDrawing.h"
#include "platform/ui/UIScreen.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double bodySize = 17;
// In parts of the size of the letters.
constexpr double tightKern = -0.03, smallestOfAll = 0.1;
// What is lost in adding widths up. It makes no point, and a text that is wider by it has room nevertheless.
constexpr double hair = 0.001;

NSAttributedString tightened(NSAttributedString text) {
    // A copy, as addAttributes changes the text while the loop runs. Letters of 20 points with a
    // kern of 1 end at 1 - 0.6 = 0.4.
    const auto runs = text.runs();
    for (const auto& run : runs) {
        const double size = run.attributes->font ? run.attributes->font->pointSize() : bodySize;
        text.addAttributes({.kern = run.attributes->kern.value_or(0) + tightKern * size}, run.range);
    }
    return text;
}

} // namespace

UILabel::UILabel(const CGRect& frame)
    : UIView(frame)
    , ownFont(UIFont::system(bodySize))
    , color(UIColor::named(u"label"_s)) {
    setUserInteractionEnabled(false);
    setNeedsDisplay();
}

template <class T>
void UILabel::set(T& member, const T& value) {
    if (member == value) return;
    member = value;
    setNeedsDisplay();
    invalidateIntrinsicContentSize();
}

void UILabel::setAttributedText(const NSAttributedString& text) {
    set(words, text);
}

void UILabel::setFont(const UIFont& font) {
    set(ownFont, font);
}

void UILabel::setTextColor(const UIColor& next) {
    if (color == next) return;
    color = next;
    setNeedsDisplay();
}

void UILabel::setHighlightedTextColor(const std::optional<UIColor>& next) {
    if (highlightedColor == next) return;
    highlightedColor = next;
    setNeedsDisplay();
}

void UILabel::setHighlighted(bool isHighlighted) {
    if (highlighted == isHighlighted) return;
    highlighted = isHighlighted;
    setNeedsDisplay();
}

void UILabel::setShadowColor(const std::optional<UIColor>& next) {
    // Nothing to do if the same colour is already cast, or if none is wanted and none is cast.
    // Taking the shadow away keeps its last colour and offset in the member.
    if (next ? castsShadow && shadow.color == *next : !castsShadow) return;
    castsShadow = next.has_value();
    if (next) shadow.color = *next;
    setNeedsDisplay();
}

void UILabel::setShadowOffset(CGSize offset) {
    if (shadow.offset == offset) return;
    shadow.offset = offset;
    setNeedsDisplay();
}

void UILabel::setTextAlignment(NSTextAlignment next) {
    if (alignment == next) return;
    alignment = next;
    setNeedsDisplay();
}

void UILabel::setNumberOfLines(int lines) {
    set(mostLines, lines);
}

void UILabel::setLineBreakMode(NSLineBreakMode mode) {
    set(breaking, mode);
}

void UILabel::setAllowsDefaultTighteningForTruncation(bool allows) {
    set(tightens, allows);
}

void UILabel::setAdjustsFontSizeToFitWidth(bool adjusts) {
    set(shrinks, adjusts);
}

void UILabel::setMinimumScaleFactor(double scale) {
    set(smallestScale, scale);
}

void UILabel::setBaselineAdjustment(UIBaselineAdjustment next) {
    set(adjustment, next);
}

void UILabel::setPreferredMaxLayoutWidth(double width) {
    set(preferredWidth, width);
}

NSAttributedString UILabel::styled() const {
    NSAttributedString text(words.string());
    TextAttributes own{.font = ownFont, .foregroundColor = color, .paragraphStyle = NSParagraphStyle(), .shadow = {}};
    if (castsShadow) own.shadow = shadow;
    for (const auto& run : words.runs()) {
        // What the run says wins over the label's own values. The highlight colour comes after
        // this and so beats even a colour from the text.
        TextAttributes look = own.merging(*run.attributes);
        if (highlighted && highlightedColor) look.foregroundColor = highlightedColor;
        // The label's alignment fills in only where the text leaves it natural.
        if (look.paragraphStyle->alignment == NSTextAlignment::natural) look.paragraphStyle->alignment = alignment;
        text.addAttributes(look, run.range);
    }
    return text;
}

CGSize UILabel::sizeWithin(double width) const {
    if (words.isEmpty()) return {};
    const CGRect used =
        TextLayout(styled(), {.width = width + hair, .maximumLines = mostLines, .lineBreakMode = breaking}).usedRect();
    // The hair is taken off before rounding up, so that a used width of 50.0005 gives 50 rather
    // than 51. maxY, unlike the height, also counts any space above the used part.
    return {std::ceil(used.width() - hair), std::ceil(used.maxY() - hair)};
}

CGSize UILabel::intrinsicContentSize() const {
    // The preferred width matters only if the text may wrap; a single line is measured without a
    // limit.
    return sizeWithin(preferredWidth > 0 && mostLines != 1 ? preferredWidth : TextLayoutOptions::unlimited);
}

double UILabel::intrinsicHeight(double width) const {
    return sizeWithin(width).height;
}

CGSize UILabel::sizeThatFits(CGSize size) const {
    return sizeWithin(mostLines == 1 || size.width <= 0 ? TextLayoutOptions::unlimited : size.width);
}

double UILabel::top(const TextLayout& layout, bool isShrunk) const {
    const double free = bounds().height() - layout.usedRect().height();
    if (!isShrunk || adjustment == UIBaselineAdjustment::middle) return free / 2;
    if (adjustment == UIBaselineAdjustment::top) return 0;
    // The first line stands where that of the whole size would.
    const TextLayout whole(styled(), {.maximumLines = 1});
    const double above = (bounds().height() - whole.usedRect().height()) / 2;
    // In a label 40 high with a full-size line of 20, above is 10. With first lines at 16 and 8 in
    // their layouts, the result is 10 + 16 - 8 = 18, so either would stand at 26.
    return above + whole.lines().front().origin.y - layout.lines().front().origin.y;
}

void UILabel::display() {
    const CGRect& room = bounds();
    if (words.isEmpty() || room.isEmpty()) return layer()->setDrawing(nullptr);
    const TextLayoutOptions options{
        .width = room.width() + hair, .height = room.height(), .maximumLines = mostLines, .lineBreakMode = breaking};
    const NSAttributedString text = styled();
    TextLayout layout(text, options);
    if (layout.isTruncated() && tightens) {
        // Tighter letters are kept only if they make everything fit; otherwise shrinking starts
        // from the untightened text.
        TextLayout tight(tightened(text), options);
        if (!tight.isTruncated()) layout = std::move(tight);
    }
    const bool isShrunk = layout.isTruncated() && shrinks;
    if (isShrunk) layout = TextLayout::shrunkToFit(text, options, std::max(smallestScale, smallestOfAll));
    const CGPoint at{room.minX(), room.minY() + onPixel(top(layout, isShrunk))};
    layer()->setDrawing(std::make_shared<TextDrawing>(layout, at));
}

QString UILabel::accessibilityLabel() const {
    const QString name = UIView::accessibilityLabel();
    return name.isEmpty() ? text() : name;
}
