/*
 * Makes the one cache on first use and never destroys it.
 */
#include "Vantile/catalogue/model/RenderedItemImageCache.h"

#include "platform/graphics/UIImage.h"

MemoryCache<ItemImageCache>& renderedItemImageCache() {
    static auto& cache = *new MemoryCache<ItemImageCache>(500, 256 << 20);
    return cache;
}
