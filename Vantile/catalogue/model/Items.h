#pragma once

#include "platform/foundation/Object.h"

#include <QString>

#include <map>
#include <vector>

class AnimatedImageFontModel;
class AnimatedStickerPackModel;
class BackgroundPackModel;
class ImageFontModel;
class ItemModel;
class ItemProto;
class ItemsProto;
class ItemsTags;
class StickerPackModel;
class TextFontModel;

// The catalogue as the screens list it.
class Items final : public Object {
public:
    Items(Ref<ItemsTags> tags, Ref<ItemsProto> customItems);

    Ref<ItemsTags> tags;
    std::vector<Ref<ImageFontModel>> staticFonts;
    std::vector<Ref<AnimatedImageFontModel>> animatedFonts;
    std::vector<Ref<TextFontModel>> textFonts;
    std::vector<Ref<StickerPackModel>> stickers;
    std::vector<Ref<AnimatedStickerPackModel>> animatedStickers;
    std::vector<Ref<BackgroundPackModel>> backgrounds;

    // Entries whose own description is not here yet. They are not listed.
    struct AbsentItem {
        QString type; // the name of the list, and of the folder on the server
        Ref<ItemModel> item;
    };
    std::vector<AbsentItem> absentItems;
    std::map<QString, Ref<ItemModel>> itemsMap; // by id
    const Ref<ItemsProto> customItems;          // the person's own fonts

    // Takes over a description. Items whose version has not changed stay the same objects. With `keepExisting` an item
    // also stays until its newer version is here; what is shipped always does. `tags` may be none.
    void update(const ItemsProto& description, bool keepExisting, const Ref<ItemsTags>& tags);
    // To the front of the text fonts.
    void addCustomItem(const Ref<ItemProto>& entry);
    // An imported font leaves the lists, too.
    void removeFiles(const QString& itemID, bool includingInitial);

private:
    std::map<QString, Ref<ItemProto>> shipped; // entries by id
};
