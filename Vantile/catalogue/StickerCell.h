#pragma once

#include "platform/ui/UICollectionViewCell.h"

class ItemModel;
class UIImage;
class ZqAnimatedImageView;

// One sticker of a pack.
class StickerCell final : public UICollectionViewCell {
public:
    StickerCell();
    ~StickerCell() override;

    void show(const Ref<ItemModel>& sticker);
    const Ref<ItemModel>& sticker() const { return item; }
    // Nothing while it is on its way.
    Ref<UIImage> image() const;

    void setSelected(bool isSelected) override;
    void prepareForReuse() override;

private:
    const Ref<ZqAnimatedImageView> imageView;
    Ref<ItemModel> item;
};
