#include "Vantile/toolbars/RoundCornerImageView.h"

#include "PellamFoundation/Rects.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

RoundCornerImageView::RoundCornerImageView(const CGRect& frame)
    : UIView(frame)
    , imageView(make<UIImageView>()) {
    imageView->setContentMode(UIViewContentMode::scaleAspectFit);
    imageView->layer()->setCornerRadius(16);
    imageView->setClipsToBounds(true);
    addSubview(imageView);
}

const Ref<UIImage>& RoundCornerImageView::image() const {
    return imageView->image();
}

void RoundCornerImageView::setImage(const Ref<UIImage>& image) {
    imageView->setImage(image);
    setNeedsLayout();
}

void RoundCornerImageView::layoutSubviews() {
    if (!image()) return;
    const CGSize size = image()->size();
    imageView->setFrame(aspectFitRect(bounds(), size.width / size.height));
}
