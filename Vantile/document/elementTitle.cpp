#include "Vantile/document/elementTitle.h"

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/Localized.h"

namespace {

template <class Pack, class Member>
QString packName(const Ref<Member>& member, const char* otherwise) {
    const Ref<Pack> pack = member->pack.lock();
    return pack ? pack->localizedName() : localized(QString::fromLatin1(otherwise));
}

} // namespace

QString elementTitle(const EditorPreviewModel& element) {
    const Ref<ItemIdentifiable> item = element.item;
    const ItemAdditionalInfo& settings = *element.additionalInfo.get();
    if (as<ImageItem>(item)) return localized("editor.background").toUpper();
    if (as<Drawing>(item)) return localized("viewer.drawing");
    const Ref<ItemModel> entry = item->itemModel();
    if (const auto background = as<BackgroundModel>(entry))
        return localized("editor.backdrop").toUpper() + QLatin1Char(' ') +
               packName<BackgroundPackModel>(background, "stickers.color_gradient");
    if (settings.subtitles.get()) return localized("viewer.fonts_subtitles");
    if (as<FontModel>(entry)) return QString(settings.finalText).replace(u'\n', u' ');
    const auto sticker = as<StickerModel>(entry);
    if (!sticker) return {};
    if (settings.calendar.get()) return localized("viewer.calendar");
    const auto own = as<Sticker>(item);
    if (own && own->kind() == StickerKind::photo) return localized("viewer.photo");
    if (own && own->kind() == StickerKind::symbol) return localized("viewer.symbol");
    return packName<StickerPackModel>(sticker, "viewer.photo");
}
