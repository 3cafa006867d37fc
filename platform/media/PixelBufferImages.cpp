#include "platform/media/PixelBufferImages.h"

#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/filters/Canvas.h"
#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/VideoFrame.h"
#include "platform/media/VideoPixels.h"

#include <algorithm>
#include <vector>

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

Ref<CIImage> imageOf(const std::shared_ptr<const VideoFrame>& frame, double scale) {
    const QSize size = frame->size();
    if (frame->pixels(scale) != size || !VideoPixels::canReadParts(frame->stored(), size))
        return imageOf(frame->pixelBuffer(scale));
    return CIImage::ofFilm(
        {double(size.width()), double(size.height())},
        [frame](const filters::Canvas& part) {
            // Four pixels share their colour.
            const int left = part.area.left & ~1, top = part.area.top & ~1;
            const auto view = [&](Pixel* pixels, std::ptrdiff_t rowStep) {
                return QImage(reinterpret_cast<uchar*>(pixels), part.area.right - left, part.area.bottom - top,
                              rowStep * std::ptrdiff_t(sizeof(Pixel)), QImage::Format_RGB32);
            };
            if (left == part.area.left && top == part.area.top) {
                QImage target = view(part.pixels, part.rowStep);
                return VideoPixels::readPart(frame->stored(), {left, top}, target);
            }
            const int width = part.area.right - left;
            std::vector<Pixel> pixels(std::size_t(width) * std::size_t(part.area.bottom - top));
            QImage whole = view(pixels.data(), width);
            VideoPixels::readPart(frame->stored(), {left, top}, whole);
            for (int y = part.area.top; y < part.area.bottom; ++y)
                std::copy_n(pixels.data() + (y - top) * width + (part.area.left - left), part.width(), part.row(y));
        },
        [frame] { return frame->pixelBuffer()->image(); });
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
