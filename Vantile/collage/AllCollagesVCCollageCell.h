#pragma once

#include "platform/ui/UICollectionViewCell.h"

class CollageInfoItem;
struct CollageItem;

// A layout to choose, with the person's photos in it.
class AllCollagesVCCollageCell final : public UICollectionViewCell {
public:
    using UICollectionViewCell::UICollectionViewCell;

    void show(const CollageItem& layout, const std::vector<Ref<CollageInfoItem>>& medias, CGSize size);
};
