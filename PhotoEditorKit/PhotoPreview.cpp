#include "PhotoEditorKit/PhotoPreview.h"

#include "PhotoEditorKit/model/ImageProcessor.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <algorithm>

PhotoPreview::PhotoPreview(const Ref<CGImage>& picture, double longestSide)
    : picture(picture)
    , longestSide(longestSide)
    , image(reduced(make<CIImage>(picture), longestSide / std::max(picture->width(), picture->height()))) {}

double PhotoPreview::sideFor(CGSize screen) {
    return std::min(std::max(screen.width, screen.height) * screenScale, ImageProcessor::longestPreview);
}

Ref<CIImage> reduced(const Ref<CIImage>& image, double scale) {
    const Ref<CIImage> smaller = ImageProcessor::downscale(image, scale);
    if (smaller == image) return image;
    const Ref<CGImage> pixels = CIContext().createCGImage(smaller, smaller->extent());
    return pixels ? make<CIImage>(pixels) : image;
}
