#include "platform/media/PixelBufferImages.h"

#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/media/CVPixelBuffer.h"

namespace {

// From units to pixels.
CGAffineTransform density(const CVPixelBuffer& buffer) {
    return CGAffineTransform::scale(buffer.width() / buffer.size().width, buffer.height() / buffer.size().height);
}

} // namespace

Ref<CIImage> imageOf(const Ref<CVPixelBuffer>& buffer) {
    const auto image = CIImage::ofFilm(buffer->image());
    const CGAffineTransform toPixels = density(*buffer);
    return toPixels.isIdentity() ? image : image->transformed(toPixels.inverted());
}

void render(const Ref<CIImage>& image, CVPixelBuffer& target) {
    const CGAffineTransform toPixels = density(target);
    renderPixels(toPixels.isIdentity() ? image : image->transformed(toPixels), target);
}

void renderPixels(const Ref<CIImage>& image, CVPixelBuffer& target) {
    static const CIContext& context = *new CIContext;
    const CGRect pixels(0, 0, target.width(), target.height());
    if (context.render(image, pixels, target.addressForOverwriting(), target.bytesPerRow())) target.setOpaque();
}
