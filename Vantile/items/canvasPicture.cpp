#include "Vantile/items/canvasPicture.h"

#include "PellamFoundation/Images.h"
#include "animated-image/ImageScale.h"
#include "animated-image/ZqImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"

#include <QFile>

#include <algorithm>

namespace {

// Photos in these formats have one picture, and some give a smaller form of it for less work.
Ref<UIImage> readReduced(const QByteArray& file, int longestSide) {
    using Type = CGImageSource::Type;
    const auto source = CGImageSource::create(file);
    if (!source || (source->type() != Type::jpeg && source->type() != Type::heic)) return nullptr;
    const CGSize stored = source->size(0);
    if (std::max(stored.width, stored.height) <= longestSide) return nullptr;
    const auto pixels = source->thumbnail(longestSide);
    const bool isLying = uprighting(source->orientation()).a == 0;
    return pixels ? make<UIImage>(pixels, isLying ? CGSize{stored.height, stored.width} : stored) : nullptr;
}

Ref<UIImage> read(const QByteArray& file, double scale, int longestSide) {
    if (auto reduced = readReduced(file, longestSide)) return reduced;
    return canvasPicture(ZqImage::fromData(file, scale), longestSide);
}

} // namespace

Ref<UIImage> canvasPicture(const QByteArray& file, int longestSide) {
    return read(file, 1, longestSide);
}

Ref<UIImage> canvasPictureOfFile(const QString& path, int longestSide) {
    QFile file(path);
    return file.open(QFile::ReadOnly) ? read(file.readAll(), imageScaleOfFile(path), longestSide) : nullptr;
}

Ref<UIImage> canvasPicture(const Ref<UIImage>& whole, int longestSide) {
    const auto moving = as<ZqAnimatedImage>(whole);
    if (!whole || (moving && moving->animatedImageFrameCount() > 1)) return whole;
    const CGSize pixels = whole->size() * whole->scale();
    if (std::max(pixels.width, pixels.height) <= longestSide) return whole;
    const CGSize box{double(longestSide), double(longestSide)};
    const auto reduced = resizedImage(whole, box, ResizeMode::fitInside, CGInterpolationQuality::medium);
    return make<UIImage>(reduced->cgImage(), whole->size());
}
