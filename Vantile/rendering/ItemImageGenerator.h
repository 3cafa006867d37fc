#pragma once

#include "Vantile/rendering/PictureRequests.h"

class ItemModel;

// The pictures of stickers, backgrounds and packs for the lists of the catalogue.
class ItemImageGenerator {
public:
    static ItemImageGenerator& shared();

    void makeImage(const QString& key, const Ref<ItemModel>& item, PictureRequests::Completion completion);

private:
    const OperationQueue queue{1, QualityOfService::utility};
    PictureRequests requests;
};
