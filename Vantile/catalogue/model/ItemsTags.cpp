/*
 * Works out the lower-case words by which each item is found. Reading fills a table for each kind
 * and then joins them in allItems, whose entries are the same objects as in the tables. Tag ids
 * are then turned into their texts, which needs the localization to be read first. Kind words are
 * added afterwards from the finished lists of items.
 */
#include "Vantile/catalogue/model/ItemsTags.h"

#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Text.h"

using namespace Qt::StringLiterals;

void LocalizedTag::fields(Coder& c) {
    c.lenient("font", fontID);
    c.lenient("ru", ru);
    c.lenient("en", en);
}

std::set<QString> LocalizedTag::localizedNames() const {
    std::set<QString> names;
    if (ru) names.insert(ru->toLower());
    if (en) names.insert(en->toLower());
    return names;
}

void ItemTags::fields(Coder& c) {
    c.lenient("base", baseTags);
    c.lenient("ru", ruTags);
    c.lenient("en", enTags);
}

// Starts afresh from the three tag lists, so words that addKindTags has put into allTags are lost
// and must be added again.
void ItemTags::updateAllTags(const std::optional<TagsByID>& tagsLocalization) {
    static const TagsByID none;
    const TagsByID& known = tagsLocalization ? *tagsLocalization : none;
    allTags.clear();
    for (const auto* tags : {&baseTags, &ruTags, &enTags}) {
        for (const QString& tag : tags->value_or(std::vector<QString>())) {
            if (const auto found = known.find(tag); found != known.end()) {
                // A known id is replaced by its texts: one with ru "Кот" and en "Cat" gives "кот"
                // and "cat". The id itself is not kept, so a tag without texts adds nothing.
                allTags.merge(found->second->localizedNames());
            } else {
                allTags.insert(tag.toLower());
            }
        }
    }
}

bool ItemTags::matches(const QString& text, bool exact) const {
    const QString wanted = text.toLower();
    if (exact) return allTags.contains(wanted);
    return std::ranges::any_of(allTags, [&](const QString& tag) { return containsLiterally(tag, wanted); });
}

void ItemsTags::fields(Coder& c) {
    c.lenient("staticFontNames", staticFontNames);
    c.lenient("animatedFontNames", animatedFontNames);
    c.lenient("textFontNames", textFontNames);
    c.lenient("stickerNames", stickerNames);
    c.lenient("animatedStickerNames", animatedStickerNames);
    c.lenient("backgroundNames", backgroundNames);
    c.lenient("tagsLocalization", tagsLocalization);
    if (tagsLocalization) {
        // The id exists only as the map's key, but operator== compares by it, so it is copied into
        // each tag.
        for (const auto& [id, tag] : *tagsLocalization)
            tag->id = id;
    }

    const auto readFilters = [&](std::string_view key, std::vector<Ref<LocalizedTag>>& filters) {
        std::vector<QString> ids;
        c.lenient(key, ids);
        for (const QString& id : ids) {
            // A filter without a localization is dropped. The others share their object with
            // tagsLocalization.
            if (tagsLocalization && tagsLocalization->contains(id)) filters.push_back(tagsLocalization->at(id));
        }
    };
    readFilters("textFontTags", textFontTags);
    readFilters("imageFontTags", imageFontTags);
    readFilters("stickerTags", stickerTags);
    readFilters("backgroundTags", backgroundTags);

    for (const auto* table : {&staticFontNames, &animatedFontNames, &textFontNames, &stickerNames,
                              &animatedStickerNames, &backgroundNames}) {
        // When two tables name the same id, the later table in this order wins.
        for (const auto& [id, tags] : table->value_or(TagsOfItems()))
            allItems[id] = tags;
    }
    for (const auto& [id, tags] : allItems)
        tags->updateAllTags(tagsLocalization);
}

void ItemsTags::addKindTags(const Items& items) {
    const auto add = [&](const auto& list, const QString& kind) {
        for (const auto& item : list) {
            // An item without tags in the description gets an empty entry here, so that it can
            // still be found by its kind.
            Ref<ItemTags>& tags = allItems[item->id];
            if (!tags) tags = make<ItemTags>();
            tags->allTags.insert(kind);
        }
    };
    add(items.staticFonts, u"static"_s);
    add(items.animatedFonts, u"animated"_s);
    add(items.stickers, u"static"_s);
    add(items.animatedStickers, u"animated"_s);
    add(items.textFonts, u"calligraphy"_s);
    std::vector<Ref<TextFontModel>> custom;
    std::ranges::copy_if(items.textFonts, std::back_inserter(custom), &TextFontModel::isCustom);
    // Custom fonts were in textFonts too, so they bear both "calligraphy" and "custom".
    add(custom, u"custom"_s);
}
