/*
 * Loads the picture of a photo library asset and hands it to the subclass through imageDidLoad. At
 * most one request is tracked: a new load or the view's end cancels the one before.
 */
#include "Vantile/video/PhotoView.h"

#include "platform/photos/PHAsset.h"

PhotoView::~PhotoView() {
    cancelRequest();
}

void PhotoView::setAsset(const Ref<PHAsset>& asset) {
    shown = asset;
    loadImage();
}

void PhotoView::loadImage() {
    cancelRequest();
    // Without an asset the subclass gets null, so that it can clear the old picture.
    if (!shown) return imageDidLoad(nullptr);
    request = PHImageManager::default_().requestImage(shown, targetSize(), PHImageContentMode::aspectFill,
                                                      weakly(this, [](PhotoView& self, const Ref<UIImage>& image) {
                                                          self.request = 0;
                                                          if (image) self.imageDidLoad(image);
                                                      }));
}

void PhotoView::cancelRequest() {
    if (request) PHImageManager::default_().cancelImageRequest(std::exchange(request, 0));
}
