#pragma once

#include "platform/foundation/Object.h"

class ItemModel;

// What lists show of an item, unless it is here.
void fetchPreview(const Ref<ItemModel>& item);
// All of it.
void fetchItem(const Ref<ItemModel>& item);
