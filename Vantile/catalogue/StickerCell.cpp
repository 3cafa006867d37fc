#include "Vantile/catalogue/StickerCell.h"

#include "Vantile/catalogue/ItemPreviews.h"
#include "Vantile/catalogue/model/ItemModel.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "platform/graphics/UIImage.h"

StickerCell::StickerCell()
    : imageView(make<ZqAnimatedImageView>()) {
    imageView->setContentMode(UIViewContentMode::scaleAspectFit);
    imageView->pinToEdges();
    contentView()->addSubview(imageView);
    setClipsToBounds(true);
    layer()->setBorderColor(UIColor::white());
}

StickerCell::~StickerCell() = default;

void StickerCell::show(const Ref<ItemModel>& sticker) {
    setAccessibilityLabel(sticker->itemKey());
    item = sticker;
    loadItemPreview(*this, item, {}, weakly(this, [sticker](StickerCell& self, const Ref<UIImage>& image) {
        if (self.item == sticker) self.imageView->setImage(image);
    }));
}

Ref<UIImage> StickerCell::image() const {
    return imageView->image();
}

void StickerCell::setSelected(bool isSelected) {
    UICollectionViewCell::setSelected(isSelected);
    layer()->setCornerRadius(isSelected ? 14 : 0);
    layer()->setBorderWidth(isSelected ? 4 : 0);
}

void StickerCell::prepareForReuse() {
    item = nullptr;
    imageView->setImage(nullptr);
}
