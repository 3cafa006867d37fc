#pragma once

#include "platform/ui/UICollectionViewCell.h"

class BackgroundModel;
class BigAreaButton;
class UIImage;
class UIImageView;

// One background of a pack.
class ItemImageCell final : public UICollectionViewCell {
public:
    ItemImageCell();
    ~ItemImageCell() override;

    const Ref<BackgroundModel>& currentItem() const { return item; }
    void show(const Ref<BackgroundModel>& background);

    void setSelected(bool isSelected) override;
    void prepareForReuse() override;
    void layoutSubviews() override;

private:
    void favoriteButtonPressed();

    const Ref<UIImageView> imageView;
    const Ref<BigAreaButton> favoriteButton;
    Ref<BackgroundModel> item;
};
