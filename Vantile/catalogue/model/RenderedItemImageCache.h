#pragma once

#include "platform/foundation/MemoryCache.h"
#include "platform/foundation/Object.h"

class UIImage;

// A font's or pack's picture as lists show it, and the text that it was made for.
struct ItemImageCache {
    Ref<UIImage> image;
    QString text;
};

// By item id. Whoever changes how an item looks removes it.
MemoryCache<ItemImageCache>& renderedItemImageCache();
