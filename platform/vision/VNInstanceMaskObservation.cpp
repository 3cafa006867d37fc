/*
 * Fades each pixel of the handler's photo by the mask's byte at the same place.
 */
#include "platform/vision/VNInstanceMaskObservation.h"

#include "platform/graphics/CGImage.h"
#include "platform/media/CVPixelBuffer.h"

namespace {

// All four channels at once.
QRgb multiplied(QRgb color, uint part) {
    // Two channels share a number, 16 bits apart, so that their products don't meet. The sum
    // divides by 255 and rounds: 200 by 128 gives 25600, with 128 and then 100 added 25828, and
    // shifted 100.
    const auto two = [part](uint channels) {
        const uint product = channels * part + 0x800080;
        return ((product + ((product >> 8) & 0xff00ff)) >> 8) & 0xff00ff;
    };
    return two(color & 0xff00ff) | two((color >> 8) & 0xff00ff) << 8;
}

} // namespace

Ref<CVPixelBuffer> VNInstanceMaskObservation::maskedImage(const VNImageRequestHandler& handler) const {
    QImage image = handler.photo()->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        // Read at the photo's coordinates, so the mask must be as large as the photo of this
        // handler.
        const uchar* covers = mask->pixels().constScanLine(y);
        for (int x = 0; x < image.width(); ++x)
            row[x] = multiplied(row[x], covers[x]);
    }
    return make<CVPixelBuffer>(image);
}
