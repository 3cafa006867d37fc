#pragma once

#include "Vantile/catalogue/model/ItemsTags.h"

class ItemModel;

// What a list of the catalogue can be narrowed to: a kind, or a tag.
struct FilterItem {
    enum Kind {
        custom,
        all,
        staticItems,
        animatedItems,
        textItems,
        customItems,
        favorites,
        favoritesColor,
        favoritesText,
        favoritesStickers,
        favoritesBackgrounds
    };

    FilterItem(Kind kind = all)
        : kind(kind) {}
    explicit FilterItem(const Ref<LocalizedTag>& tag)
        : kind(custom)
        , tag(tag) {}

    Kind kind;
    // Of `custom` only.
    Ref<LocalizedTag> tag;

    QString title() const;
    // The tag that items must bear. Without one all of them pass.
    std::optional<QString> filterName() const;
    // In the list of favourites the filter asks for the kind of an item.
    std::vector<Ref<ItemModel>> applied(const std::vector<Ref<ItemModel>>& items) const;

    bool operator==(const FilterItem& other) const;
};

// What a list offers: fixed filters, and its tags.
struct FilterItems {
    std::vector<FilterItem> mainItems;
    std::vector<FilterItem> otherItems;

    bool operator==(const FilterItems&) const = default;
};

std::vector<FilterItem> tagFilters(const std::vector<Ref<LocalizedTag>>& tags);
