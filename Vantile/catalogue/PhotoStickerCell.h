#pragma once

#include "platform/ui/UICollectionViewCell.h"

class UIColor;
class UIImage;
class UIImageView;
class UILabel;

// A way to a sticker of the person's own: a picture that fills the card, and what it is called.
class PhotoStickerCell final : public UICollectionViewCell {
public:
    PhotoStickerCell();

    void show(const Ref<UIImage>& picture, const QString& title, const Ref<UIImage>& symbol, const UIColor& color);
    void layoutSubviews() override;

private:
    const Ref<UIImageView> imageView, symbolView;
    const Ref<UILabel> titleLabel;
};
