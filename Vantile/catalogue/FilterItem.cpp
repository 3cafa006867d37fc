#include "Vantile/catalogue/FilterItem.h"

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "platform/foundation/Localized.h"

namespace {

template <class Kind>
std::vector<Ref<ItemModel>> ofKind(const std::vector<Ref<ItemModel>>& items) {
    std::vector<Ref<ItemModel>> found;
    for (const Ref<ItemModel>& item : items) {
        if (as<Kind>(item)) found.push_back(item);
    }
    return found;
}

} // namespace

QString FilterItem::title() const {
    switch (kind) {
    case all:
        return localized(QStringLiteral("fontList.all"));
    case staticItems:
    case favoritesColor:
        return localized(QStringLiteral("fontList.static"));
    case animatedItems:
        return localized(QStringLiteral("fontList.animated"));
    case textItems:
    case favoritesText:
        return localized(QStringLiteral("fontList.text"));
    case customItems:
        return localized(QStringLiteral("fontList.custom"));
    case favorites:
        return localized(QStringLiteral("fontList.favorite"));
    case favoritesStickers:
        return localized(QStringLiteral("fontList.stickers"));
    case favoritesBackgrounds:
        return localized(QStringLiteral("fontList.background"));
    case custom:
        break;
    }
    return tag->id ? localized(*tag->id) : tag->en.value_or(QString());
}

std::optional<QString> FilterItem::filterName() const {
    switch (kind) {
    case staticItems:
        return QStringLiteral("static");
    case animatedItems:
        return QStringLiteral("animated");
    case textItems:
        return QStringLiteral("calligraphy");
    case customItems:
        return QStringLiteral("custom");
    case custom:
        return tag->en;
    default:
        return std::nullopt;
    }
}

std::vector<Ref<ItemModel>> FilterItem::applied(const std::vector<Ref<ItemModel>>& items) const {
    switch (kind) {
    case favoritesColor:
        return ofKind<ImageFontModel>(items);
    case favoritesText:
        return ofKind<TextFontModel>(items);
    case favoritesStickers:
        return ofKind<StickerPackModel>(items);
    case favoritesBackgrounds:
        return ofKind<BackgroundPackModel>(items);
    default:
        return ItemModel::filter(items, filterName(), true);
    }
}

bool FilterItem::operator==(const FilterItem& other) const {
    return kind == other.kind && (kind != custom || tag->id == other.tag->id);
}

std::vector<FilterItem> tagFilters(const std::vector<Ref<LocalizedTag>>& tags) {
    std::vector<FilterItem> all;
    for (const Ref<LocalizedTag>& tag : tags)
        all.emplace_back(tag);
    return all;
}
