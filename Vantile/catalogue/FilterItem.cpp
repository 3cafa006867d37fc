#include "Vantile/catalogue/FilterItem.h"

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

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
        return localized("fontList.all");
    case staticItems:
    case favoritesColor:
        return localized("fontList.static");
    case animatedItems:
        return localized("fontList.animated");
    case textItems:
    case favoritesText:
        return localized("fontList.text");
    case customItems:
        return localized("fontList.custom");
    case favorites:
        return localized("fontList.favorite");
    case favoritesStickers:
        return localized("fontList.stickers");
    case favoritesBackgrounds:
        return localized("fontList.background");
    case custom:
        break;
    }
    return tag->id ? localized(*tag->id) : tag->en.value_or(QString());
}

std::optional<QString> FilterItem::filterName() const {
    switch (kind) {
    case staticItems:
        return u"static"_s;
    case animatedItems:
        return u"animated"_s;
    case textItems:
        return u"calligraphy"_s;
    case customItems:
        return u"custom"_s;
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
