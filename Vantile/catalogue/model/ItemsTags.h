#pragma once

#include "platform/foundation/Object.h"

#include <QString>

#include <map>
#include <optional>
#include <set>
#include <vector>

class Coder;
class Items;

// A tag with its texts.
class LocalizedTag final : public Object {
public:
    std::optional<QString> fontID; // the font in which menus write it
    std::optional<QString> ru;
    std::optional<QString> en;
    std::optional<QString> id;

    void fields(Coder& c);
    bool operator==(const LocalizedTag& other) const { return id == other.id; }

    // Lower-case.
    std::set<QString> localizedNames() const;
};

using TagsByID = std::map<QString, Ref<LocalizedTag>>;

// The tags of one item.
class ItemTags final : public Object {
public:
    std::optional<std::vector<QString>> baseTags; // ids of tags, or plain words
    std::optional<std::vector<QString>> ruTags;
    std::optional<std::vector<QString>> enTags;
    std::set<QString> allTags; // what the item is found by, in lower case

    void fields(Coder& c);

    void updateAllTags(const std::optional<TagsByID>& tagsLocalization);
    bool matches(const QString& text, bool exact) const;
};

using TagsOfItems = std::map<QString, Ref<ItemTags>>;

// Which tags each item of the catalogue bears, and which of them the lists offer as filters.
class ItemsTags final : public Object {
public:
    std::optional<TagsOfItems> staticFontNames;
    std::optional<TagsOfItems> animatedFontNames;
    std::optional<TagsOfItems> textFontNames;
    std::optional<TagsOfItems> stickerNames;
    std::optional<TagsOfItems> animatedStickerNames;
    std::optional<TagsOfItems> backgroundNames;
    std::optional<TagsByID> tagsLocalization;
    std::vector<Ref<LocalizedTag>> textFontTags;
    std::vector<Ref<LocalizedTag>> imageFontTags;
    std::vector<Ref<LocalizedTag>> stickerTags;
    std::vector<Ref<LocalizedTag>> backgroundTags;
    TagsOfItems allItems;

    // For reading only: it is never written.
    void fields(Coder& c);

    // Fonts and stickers are also found by their kind: "static", "animated", "calligraphy", "custom".
    void addKindTags(const Items& items);
};
