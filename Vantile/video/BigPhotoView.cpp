#include "Vantile/video/BigPhotoView.h"

#include "platform/ui/UIImageView.h"
#include "platform/ui/UIScreen.h"

BigPhotoView::BigPhotoView(const CGRect& frame)
    : PhotoView(frame)
    , imageView(make<UIImageView>()) {
    imageView->setContentMode(UIImageView::ContentMode::scaleAspectFill);
    imageView->setFrame(bounds());
    imageView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    addSubview(imageView);
}

CGSize BigPhotoView::targetSize() const {
    return frame().size * UIScreen::main().scale();
}

void BigPhotoView::imageDidLoad(const Ref<UIImage>& image) {
    imageView->setImage(image);
}
