#pragma once

#include "platform/foundation/Object.h"

#include <vector>

class ItemModel;
class QString;

// What packs of stickers and of backgrounds have in common; they are ItemModels as well.
class PackModel {
public:
    virtual ~PackModel() = default;

    virtual std::vector<Ref<ItemModel>> members() const = 0;
    // The member of that file name, or nothing.
    virtual Ref<ItemModel> member(const QString& id) const = 0;
};
