#pragma once

#include "platform/ui/UICollectionViewCell.h"

class ItemModel;
class ZqAnimatedImageView;

// One sticker of a pack.
class StickerCell final : public UICollectionViewCell {
public:
    StickerCell();
    ~StickerCell() override;

    void show(const Ref<ItemModel>& sticker);

    void setSelected(bool isSelected) override;
    void prepareForReuse() override;

private:
    const Ref<ZqAnimatedImageView> imageView;
    Ref<ItemModel> item;
};
