/*
 * Queues thumbnails of items under a key, through one generator for the whole program.
 */
#include "Vantile/rendering/ItemImageGenerator.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "animated-image/ZqImage.h"
#include "gradients/Gradient.h"

ItemImageGenerator& ItemImageGenerator::shared() {
    // Never deleted, so the queue is not torn down when the program ends.
    static auto& generator = *new ItemImageGenerator();
    return generator;
}

void ItemImageGenerator::makeImage(const QString& key, const Ref<ItemModel>& item,
                                   PictureRequests::Completion completion) {
    // The block holds its own reference to the item until the thumbnail is drawn.
    requests.add(queue, key, [item]() -> Ref<UIImage> { return item->thumbnail(std::nullopt); }, std::move(completion));
}
