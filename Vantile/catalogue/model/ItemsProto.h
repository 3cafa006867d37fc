#pragma once

#include "Vantile/catalogue/model/ItemProto.h"

#include <map>
#include <vector>

class Coder;

// The catalogue's description: all entries by kind, in the order in which they are shown.
class ItemsProto final : public Object {
public:
    ItemsProto() = default;
    // The person's own fonts.
    explicit ItemsProto(const std::vector<QString>& customNames);

    std::vector<Ref<ItemProto>> staticFontNames;
    std::vector<Ref<ItemProto>> animatedFontNames;
    std::vector<Ref<ItemProto>> textFontNames;
    std::vector<Ref<ItemProto>> stickerNames;
    std::vector<Ref<ItemProto>> animatedStickerNames;
    std::vector<Ref<ItemProto>> backgroundNames;
    std::map<QString, Ref<ItemProto>> itemsMap;

    // For reading only: it is never written.
    void fields(Coder& c);

private:
    void add(const std::vector<QString>& entries, ItemType type, std::vector<Ref<ItemProto>>& list);
};
