#pragma once

#include "Vantile/video/PhotoView.h"

class UIImageView;

// A photo of the library that fills the view, as sharp as the screen.
class BigPhotoView final : public PhotoView {
public:
    explicit BigPhotoView(const CGRect& frame = {});

    const Ref<UIImageView> imageView;

protected:
    CGSize targetSize() const override;
    void imageDidLoad(const Ref<UIImage>& image) override;
};
