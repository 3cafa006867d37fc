#pragma once

#include "platform/foundation/Object.h"

class BackgroundPackModel;
class ItemModel;

// Where the choice in a list of the catalogue leads.
class ItemsListDelegate {
public:
    virtual void openItem(const Ref<ItemModel>&) {}
    // All backgrounds of the pack.
    virtual void openBackgroundPack(const Ref<BackgroundPackModel>&) {}

protected:
    ~ItemsListDelegate() = default;
};
