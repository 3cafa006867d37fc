#include "Vantile/catalogue/ItemsListType.h"

#include "platform/foundation/Localized.h"

QString title(ItemsListType type) {
    switch (type) {
    case ItemsListType::textFont:
        return localized("fontList.texts");
    case ItemsListType::colorFont:
        return localized("fontList.fonts");
    case ItemsListType::sticker:
        return localized("fontList.stickers");
    case ItemsListType::background:
        return localized("fontList.background");
    case ItemsListType::favorites:
        return localized("fontList.favorite");
    }
    return {};
}
