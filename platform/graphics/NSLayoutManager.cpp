/*
 * Lays the text out when first asked, and again once the container's size or the stored text has
 * changed. A new layout replaces the old one, so references into it end there.
 */
#include "platform/graphics/NSLayoutManager.h"

NSLayoutManager::NSLayoutManager(const Ref<NSTextStorage>& storage, const Ref<NSTextContainer>& container)
    : storage(storage)
    , container(container) {}

const TextLayout& NSLayoutManager::layout() const {
    if (!current || laidOutSize != container->size || current->text() != storage->text) {
        laidOutSize = container->size;
        current.emplace(storage->text, TextLayout::Options{.width = laidOutSize.width, .height = laidOutSize.height});
    }
    return *current;
}
