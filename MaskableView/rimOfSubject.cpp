#include "MaskableView/rimOfSubject.h"

#include "platform/graphics/CGImage.h"
#include "platform/vision/SubjectMask.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

namespace {

// As many pixels as the mask has.
QImage photoUnder(const QImage& mask, const CGImage& photo, const CGRect& part) {
    const double shrinking = photo.width() * part.width() / mask.width();
    const int steps = std::max(int(2 * std::log2(std::max(shrinking, 1.0))), 0);
    const QImage whole = photo.reduced(steps, steps).pixels;
    QImage result(mask.size(), QImage::Format_ARGB32_Premultiplied);
    result.fill(0);
    QPainter painter(&result);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(QRectF(result.rect()), whole,
                      QRectF(part.minX() * whole.width(), part.minY() * whole.height(), part.width() * whole.width(),
                             part.height() * whole.height()));
    return result;
}

} // namespace

Ref<CGImage> rimOfSubject(const CGImage& photo, const CGRect& part, const QImage& mask) try {
    QImage gray = mask.convertToFormat(QImage::Format_Alpha8);
    gray.reinterpretAsFormat(QImage::Format_Grayscale8);
    const QImage under = photoUnder(mask, photo, part);
    // Soft strokes over each other end a hair below the whole, which is no rim: lines would be seen in what is
    // restored.
    constexpr int nearlyWhole = 240;
    QImage rim = cutOut(make<CGImage>(under), make<CGImage>(gray))->pixels();
    for (int y = 0; y < rim.height(); ++y) {
        const auto* photoPixels = reinterpret_cast<const QRgb*>(under.constScanLine(y));
        auto* pixels = reinterpret_cast<QRgb*>(rim.scanLine(y));
        for (int x = 0; x < rim.width(); ++x) {
            const int alpha = qAlpha(pixels[x]);
            // Where the photo itself is clear, nothing of its old ground is left.
            const bool hasGround = alpha > 0 && alpha < nearlyWhole && qAlpha(photoPixels[x]) == 255;
            pixels[x] = hasGround ? qUnpremultiply(pixels[x]) | 0xFF000000 : 0;
        }
    }
    return make<CGImage>(rim);
} catch (const std::exception&) {
    return nullptr;
}
