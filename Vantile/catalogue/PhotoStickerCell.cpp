#include "Vantile/catalogue/PhotoStickerCell.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

PhotoStickerCell::PhotoStickerCell()
    : imageView(make<UIImageView>())
    , titleLabel(make<UILabel>()) {
    layer()->setCornerRadius(16);
    setClipsToBounds(true);
    imageView->setContentMode(UIViewContentMode::scaleAspectFill);
    titleLabel->setFont(UIFont::system(13, UIFont::Weight::semibold));
    contentView()->addSubview(imageView);
    contentView()->addSubview(titleLabel);
}

void PhotoStickerCell::layoutSubviews() {
    const CGSize size = bounds().size;
    imageView->setFrame(bounds());
    titleLabel->setFrame({12, size.height - 28, size.width - 24, 18});
}
