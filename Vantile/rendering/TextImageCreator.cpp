/*
 * Measures and draws texts in outline fonts, on lines or along a path. Without a path, linesOf
 * gives the layout; with an active one the text goes onto a single line, whose width and height
 * make the box in which pathInfo builds the path. usedTextRect hides the difference, and the image
 * is that rectangle with an inset all around. The makeImage for plain strings only adds font and
 * colour and hands over to the other, which subclasses may override.
 */
#include "Vantile/rendering/TextImageCreator.h"

#include "PellamFoundation/AttributedTexts.h"
#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/PathInfo.h"
#include "gradients/Tinting.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextPainter.h"
#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QBrush>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace {

// The program ships its face, so it is there without the catalogue, which belongs to the main loop.
Ref<Font> withModel(const Ref<Font>& font) {
    // The font passed in is not changed. The replacement takes over nothing from it, so tint and
    // alignment are those of a new Font.
    if (font->font && !font->loadError) return font;
    const auto roboto = make<TextFontModel>(u"Roboto"_s);
    roboto->fontName = u"Roboto-Regular"_s;
    auto replacement = make<Font>();
    replacement->font = roboto;
    replacement->fontID = roboto->id;
    replacement->lineSpacing = 0;
    replacement->letterSpacing = 0;
    return replacement;
}

Ref<TextFontModel> textModel(const Font& font) {
    // Fonts made of pictures have another kind of model, but textFont is used without a check and
    // so must not be null.
    const auto own = as<TextFontModel>(font.font.get());
    return own ? own : make<TextFontModel>(u"Coco Gothic Pro"_s);
}

NSAttributedString onOneLine(const NSAttributedString& text) {
    // One character for one, so ranges in the text stay valid.
    return replacingOccurrences(text, u"\n"_s, u" "_s);
}

} // namespace

// The base has to come first, because the member font is the one that withModel let through. The
// parameter of the same name may still lack its model. The unlimited container keeps the single
// line from wrapping.
TextImageCreator::TextImageCreator(const Ref<Font>& font, const Ref<PathInfo>& pathInfo,
                                   const TextBackgroundInfo& textBackgroundInfo)
    : ImageCreator(withModel(font), pathInfo, textBackgroundInfo)
    , textFont(textModel(*this->font))
    , oneLineTextLayoutManager(make<NSLayoutManager>(
          make<NSTextStorage>(),
          make<NSTextContainer>(CGSize{TextLayoutOptions::unlimited, TextLayoutOptions::unlimited}))) {}

// Goes by the font of the whole text, even where parts have others.
double TextImageCreator::lineHeight() const {
    const auto named = textFont->fontName ? UIFont::named(*textFont->fontName, letterSize) : std::nullopt;
    return named.value_or(UIFont::system(letterSize)).lineHeight();
}

NSAttributedString TextImageCreator::prepareText(const NSAttributedString& text) const {
    return pathInfo->isActive() ? onOneLine(text) : text;
}

double TextImageCreator::textWidth(const NSAttributedString& text) {
    // The same storage serves each call, so the text of the call before is lost.
    oneLineTextLayoutManager->textStorage()->text = onOneLine(text);
    return oneLineTextLayoutManager->usedRect().width();
}

PathTextLayoutManager TextImageCreator::pathTextLayout(const NSAttributedString& text) {
    const NSAttributedString prepared = prepareText(text);
    // The width comes from a virtual method, so letters that are pictures are measured by their
    // own widths. Without a path the layout gets an empty one.
    const auto path = pathInfo->pathIn({0, 0, textWidth(prepared), lineHeight()});
    return {prepared, path.value_or(CGPath())};
}

CGRect TextImageCreator::usedTextRect(const NSAttributedString& text) {
    if (!pathInfo->isActive()) return linesOf(text)->usedRect();
    const CGRect bounds = pathTextLayout(text).textBounds();
    // Callers subtract the origin and add to the size, which a null rectangle is not fit for.
    return bounds.isNull() ? CGRect() : bounds;
}

std::vector<CGRect> TextImageCreator::lineRects(const NSAttributedString& text) {
    const CGRect used = usedTextRect(text);
    // A text on a path counts as one line as large as all of it.
    if (pathInfo->isActive()) return {{{}, used.size}};
    std::vector<CGRect> lines = usedLineRects(*linesOf(text));
    for (CGRect& line : lines)
        line = line.offsetBy(-used.minX(), -used.minY());
    return lines;
}

Ref<UIImage> TextImageCreator::makeImage(const QString& text, bool padToMinimumSize) {
    TextAttributes look = font->textAttributes(letterSize);
    // The colour is added after measuring, since it needs the area and does not change it. The
    // area begins at minus the inset, so a gradient also covers what reaches beyond the lines.
    const CGRect area =
        CGRect({}, usedTextRect(NSAttributedString(text, look)).size).insetBy(-textInset(), -textInset());
    const auto tint = font->tintColor.get();
    look.foregroundColor = tint ? gradientPatternColor(tint->type, tint->color, area) : UIColor::white();
    return makeImage(NSAttributedString(text, look), padToMinimumSize);
}

Ref<UIImage> TextImageCreator::makeImage(const NSAttributedString& text, bool padToMinimumSize) {
    const CGRect used = usedTextRect(text);
    if (used.isEmpty()) return nullptr;
    const double inset = textInset();
    // Used space of 200 by 50 with an inset of 10 makes an image of 220 by 70.
    const CGSize size{used.width() + 2 * inset, used.height() + 2 * inset};
    auto image = UIGraphicsImageRenderer(size, density(size)).image([&](CGContext& context) {
        context.translateBy(inset, inset);
        if (!textBackgroundInfo.color.isClear())
            context.fill(textPlate(lineRects(text)), textBackgroundInfo.color.color);
        // Takes away the offset of the used rectangle, so that the text begins where its plate
        // does. The plate is filled before, to lie below the letters.
        const CGPoint start = CGPoint() - used.origin;
        if (pathInfo->isActive()) return pathTextLayout(text).draw(context, CGBlendMode::normal, start);
        const TextLayout& lines = linesOf(text)->layout();
        // Patterns begin where the text does, as on the canvas.
        context.paint(lines.inkBounds().offsetBy(start.x, start.y), [&](QPainter& painter) {
            TextPainter letters(painter, brush);
            lines.paint(letters, start);
        });
    });
    // Fonts with this mark are tinted as a finished picture, before any padding is added.
    if (image && textFont->blendmodeAvailable) image = tinted(image, font->tintColor);
    return image && padToMinimumSize ? padImageToMinimumSize(image) : image;
}
