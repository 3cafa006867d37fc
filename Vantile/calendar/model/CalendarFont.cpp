#include "Vantile/calendar/model/CalendarFont.h"

#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"

namespace {

Ref<FontModel> fontModel(const QString& id) {
    if (const Ref<Items>& items = ItemsManager::shared()->items) {
        const auto found = items->itemsMap.find(id);
        if (found != items->itemsMap.end()) {
            if (const auto font = as<FontModel>(found->second)) return font;
        }
        if (!items->textFonts.empty()) return items->textFonts.front();
    }
    return make<TextFontModel>(id);
}

Ref<Font> makeFont(const Ref<FontModel>& model, const std::optional<Gradient>& tintColor, NSTextAlignment alignment) {
    double lineSpacing = -model->lineSpacing;
    if (const auto text = as<TextFontModel>(model)) lineSpacing = (text->lineHeightMultiple - 1) * 100 / 2.6;
    const auto image = as<ImageFontModel>(model);
    return make<Font>(model, tintColor, alignment, lineSpacing, image ? double(image->kerning) : 0);
}

} // namespace

Ref<Font> calendarFont(const QString& id, const std::optional<Gradient>& tintColor, NSTextAlignment alignment) {
    return makeFont(fontModel(id), tintColor, alignment);
}

Ref<Font> defaultCalendarFont() {
    const Ref<Items>& items = ItemsManager::shared()->items;
    const Ref<FontModel> first = items && !items->textFonts.empty() ? items->textFonts.front() : fontModel("Inter");
    return makeFont(first, first->tintColor(), NSTextAlignment::center);
}
