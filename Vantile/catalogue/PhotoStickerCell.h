#pragma once

#include "platform/ui/UICollectionViewCell.h"

class UIImageView;
class UILabel;

// A way to a sticker of the person's own: a picture that fills the card, and what it is called.
class PhotoStickerCell final : public UICollectionViewCell {
public:
    PhotoStickerCell();

    const Ref<UIImageView> imageView;
    const Ref<UILabel> titleLabel;

    void layoutSubviews() override;
};
