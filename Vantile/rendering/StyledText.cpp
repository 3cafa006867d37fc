/*
 * Turns the settings of an item into attributed text, for showing and for measuring. The look of
 * the whole text comes first, then each part puts its own font or colour over it. Gradients need
 * to know the area they cover, so the text is measured with measuringText, which has fonts but no
 * colours and therefore never calls back into the colouring. typedRange leads from the text in its
 * shown case back to the typed one.
 */
#include "Vantile/rendering/StyledText.h"

#include "PellamFoundation/AttributedTexts.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/ImageCreator.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Text.h"

namespace {

void addFont(NSAttributedString& text, const ItemTextAttributes& part, double fontSize) {
    const auto* font = std::get_if<Ref<TextFontModel>>(&part.value);
    if (!font) return;
    // A font that has no name or cannot be found gives way to that of the system, in the same
    // size.
    const auto named = (*font)->fontName ? UIFont::named(*(*font)->fontName, fontSize) : std::nullopt;
    text.addAttributes({.font = named.value_or(UIFont::system(fontSize))}, part.range);
}

// A gradient runs once over the part.
void addColor(NSAttributedString& text, const ItemTextAttributes& part, const std::function<CGRect()>& area) {
    const auto* color = std::get_if<Gradient>(&part.value);
    if (!color) return;
    // Measuring lays out the text, so the area is a function that is called for real gradients
    // alone. A plain colour needs no frame.
    const CGRect frame = color->type == GradientType::color ? CGRect() : area();
    text.addAttributes({.foregroundColor = gradientPatternColor(color->type, color->color, frame)}, part.range);
}

} // namespace

TextAttributes textAttributes(const ItemAdditionalInfo& settings, ImageCreator& creator, double fontSize) {
    TextAttributes look = creator.font->textAttributes(fontSize);
    const auto tint = creator.font->tintColor.get();
    look.foregroundColor = tint ? tint->color : UIColor::white();
    if (tint && tint->type != GradientType::color) {
        const CGSize size = creator.usedTextRect(measuringText(settings, *creator.font, fontSize)).size;
        const double inset = creator.textInset();
        // Swashes reach beyond the lines.
        look.foregroundColor = gradientPatternColor(tint->type, tint->color, CGRect({}, size).insetBy(-inset, -inset));
    }
    return look;
}

NSAttributedString attributedText(const ItemAdditionalInfo& settings, ImageCreator& creator, double fontSize) {
    NSAttributedString text(settings.currentText, textAttributes(settings, creator, fontSize));
    for (const ItemTextAttributes& part : settings.attributes.get()) {
        addColor(text, part,
                 [&] { return creator.partRect(measuringText(settings, *creator.font, fontSize), part.range); });
        // Where parts overlap, the later one wins. The colour can go before the font, because
        // measuringText sets the fonts of all parts by itself.
        addFont(text, part, fontSize);
    }
    return text;
}

NSAttributedString measuringText(const ItemAdditionalInfo& settings, const Font& font, double fontSize) {
    NSAttributedString text(settings.currentText, font.textAttributes(fontSize));
    for (const ItemTextAttributes& part : settings.attributes.get())
        addFont(text, part, fontSize);
    // The case changes last: the ranges of the parts count in the typed text, and "ß" in capitals
    // would shift those behind it.
    return cased(text, settings.textCase);
}

NSAttributedString cased(const NSAttributedString& text, TextCase textCase) {
    switch (textCase) {
    case TextCase::normal:
        return text;
    case TextCase::uppercase:
        return uppercased(text);
    case TextCase::lowercase:
        return lowercased(text);
    }
    return text;
}

NSRange typedRange(const QString& typed, TextCase textCase, const QString& text, NSRange shown) {
    // Where the case changes no length, both texts count alike and the range holds as it is.
    if (text.size() == typed.size() && cased(typed, textCase).size() == typed.size()) return shown;
    qsizetype shownEnd = 0, typedEnd = 0, start = typed.size(), end = typed.size();
    bool hasStart = false;
    // Walks through both texts at once, one typed letter at a time. For "Maße", shown as "MASSE",
    // the range {2, 2} of "SS" gives {2, 1}: "ß" takes the shown end from 2 to 4, which passes the
    // location, and at "e" the end is reached.
    for (const QString& letter : characters(typed)) {
        if (shownEnd >= shown.end()) {
            end = typedEnd;
            break;
        }
        const QString form = cased(letter, textCase);
        const QStringView rest = QStringView(text).mid(shownEnd);
        // A letter that still stands there as typed counts with its own length, so "ß" in "MAß"
        // takes one place and not two.
        shownEnd += !rest.startsWith(form) && rest.startsWith(letter) ? letter.size() : form.size();
        if (!hasStart && shownEnd > shown.location) {
            start = typedEnd;
            hasStart = true;
        }
        typedEnd += letter.size();
    }
    // An empty range between two letters passes no location, so both ends fall together there. One
    // in the middle of "SS" becomes the whole "ß".
    if (!hasStart) start = end;
    return {start, std::max<qsizetype>(end - start, 0)};
}
