/*
 * Turns lists of text entries into ItemProto objects, one list for each kind of item. Each entry
 * that can be parsed goes both into the list of its kind, which keeps the order, and into one map
 * by id shared by every kind.
 */
#include "Vantile/catalogue/model/ItemsProto.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/Logging.h"

using namespace Qt::StringLiterals;

ItemsProto::ItemsProto(const std::vector<QString>& customNames) {
    add(customNames, ItemType::text, textFontNames);
}

void ItemsProto::fields(Coder& c) {
    const auto read = [&](std::string_view key, ItemType type, std::vector<Ref<ItemProto>>& list) {
        std::vector<QString> entries;
        c.required(key, entries);
        add(entries, type, list);
    };
    read("staticFontNames", ItemType::staticImage, staticFontNames);
    read("animatedFontNames", ItemType::animatedImage, animatedFontNames);
    read("textFontNames", ItemType::text, textFontNames);
    read("stickerNames", ItemType::sticker, stickerNames);
    read("animatedStickerNames", ItemType::animatedSticker, animatedStickerNames);
    read("backgroundNames", ItemType::background, backgroundNames);
}

void ItemsProto::add(const std::vector<QString>& entries, ItemType type, std::vector<Ref<ItemProto>>& list) {
    for (const QString& text : entries) {
        if (const auto entry = ItemProto::fromEntry(text, type)) {
            list.push_back(entry);
            // The list and the map share one object. With a repeated id the lists keep both
            // entries while the map holds the later one.
            itemsMap[entry->id] = entry;
        } else {
            print(u"The catalogue names something that cannot be an item: "_s + text);
        }
    }
}
