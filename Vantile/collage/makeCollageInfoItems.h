#pragma once

#include "platform/foundation/Task.h"

#include <vector>

class CollageInfoItem;
struct PickedAsset;

// Cells for what a person has picked, in that order. What was picked before keeps its cell, and so its file. Those that
// cannot be read are left out.
Task<std::vector<Ref<CollageInfoItem>>> makeCollageInfoItems(std::vector<PickedAsset> assets,
                                                             std::vector<Ref<CollageInfoItem>> reusing);
