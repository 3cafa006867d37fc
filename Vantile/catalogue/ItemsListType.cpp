#include "Vantile/catalogue/ItemsListType.h"

#include "platform/foundation/Localized.h"

QString title(ItemsListType type) {
    switch (type) {
    case ItemsListType::textFont:
        return localized(QStringLiteral("fontList.texts"));
    case ItemsListType::colorFont:
        return localized(QStringLiteral("fontList.fonts"));
    case ItemsListType::sticker:
        return localized(QStringLiteral("fontList.stickers"));
    case ItemsListType::background:
        return localized(QStringLiteral("fontList.background"));
    case ItemsListType::favorites:
        return localized(QStringLiteral("fontList.favorite"));
    }
    return {};
}
