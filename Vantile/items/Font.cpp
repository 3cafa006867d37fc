#include "Vantile/items/Font.h"

#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "platform/foundation/Coder.h"

#include <cmath>

namespace {

// A spacing that is still unknown counts for nothing.
double known(double spacing) {
    return std::isfinite(spacing) ? spacing : 0;
}

void codeSpacing(Coder& c, std::string_view key, Published<double>& spacing) {
    std::optional<double> stored;
    if (c.isWriting() && std::isfinite(spacing.get())) stored = spacing.get();
    c.lenientNullable(key, stored);
    if (c.isReading()) spacing = stored.value_or(Font::defaultSpacing);
}

} // namespace

Font::Font(const Ref<FontModel>& font, const std::optional<Gradient>& tintColor, NSTextAlignment alignment,
           double lineSpacing, double letterSpacing)
    : fontID(font->id)
    , font(font)
    , tintColor(tintColor)
    , alignment(alignment)
    , lineSpacing(lineSpacing)
    , letterSpacing(letterSpacing) {
    tryToResolveModel();
}

void Font::didInit() {
    if (!BaseAdditionalInfo::OnlyStored::isSo()) tintColor.didSet([this] { tintIsEnabled = bool(tintColor); });
}

void Font::findModel() {
    const auto found = as<FontModel>(ItemsManager::shared()->item(fontID));
    if (!found) throw ItemManagerError(fontID);
    font = found;
    if (std::isinf(lineSpacing.get())) {
        const auto text = as<TextFontModel>(found);
        lineSpacing = text ? (1 - text->lineHeightMultiple) * 260 : -found->lineSpacing;
    }
    if (std::isinf(letterSpacing.get())) {
        const auto pictures = as<ImageFontModel>(found);
        letterSpacing = pictures ? double(pictures->kerning) : 0;
    }
}

Ref<ItemModel> Font::itemModel() const {
    return font.get();
}

UIFont Font::systemFont(double size) const {
    const auto text = as<TextFontModel>(font.get());
    const auto named = text && text->fontName ? UIFont::named(*text->fontName, size) : std::nullopt;
    return named.value_or(UIFont::system(size));
}

TextAttributes Font::textAttributes(double size) const {
    const UIFont used = systemFont(size);
    return {.font = used,
            .kern = used.lineHeight() * known(letterSpacing) / 300,
            .baselineOffset = 0,
            .paragraphStyle =
                NSParagraphStyle{.alignment = alignment, .lineHeightMultiple = known(lineSpacing) / 260 + 1}};
}

double Font::lineHeight(double size) const {
    return as<TextFontModel>(font.get()) ? systemFont(size).lineHeight() : 0;
}

Ref<Font> Font::copy() const {
    auto copy = make<Font>(*this);
    copy->tintIsEnabled = false;
    copy->tryToResolveModel();
    return copy;
}

Ref<ItemIdentifiable> Font::snapshot() {
    return make<Font>(*this);
}

void Font::members(Coder& c) {
    QString id = font ? font->id : fontID;
    c.required("fontID", id);
    if (c.isReading()) fontID = id;
    c.required("tintColor", tintColor);
    int number = int(alignment.get());
    c.required("alignment", number);
    if (c.isReading()) alignment = static_cast<NSTextAlignment>(number);
    codeSpacing(c, "lineSpacing", lineSpacing);
    codeSpacing(c, "letterSpacing", letterSpacing);
}
