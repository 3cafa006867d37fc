/*
 * Loads an animation with rlottie and draws single frames of it into images. If loading fails or
 * the frame rate is not positive, the frame count stays 0, and `picture` then returns a null image
 * without touching the contents.
 */
#include "platform/animations/VectorAnimation.h"

#include <rlottie.h>

#include <cmath>

VectorAnimation::VectorAnimation(const QString& file)
    : contents(rlottie::Animation::loadFromFile(file.toStdString())) {
    if (!contents || contents->frameRate() <= 0) return;
    frames = double(contents->totalFrame());
    rate = contents->frameRate();
}

// Defined here because the `unique_ptr` needs the complete rlottie type to delete it.
VectorAnimation::~VectorAnimation() = default;

QImage VectorAnimation::picture(double frame, CGSize size) const {
    std::size_t width = 0, height = 0;
    if (frames > 0) contents->size(width, height);
    if (width == 0 || height == 0) return {};
    // A drawing of 200 by 100 in a room of 100 by 100 gets a scale of 0.5 and becomes 100 by 50.
    const double scale = std::min(size.width / double(width), size.height / double(height));
    QImage image(int(std::floor(double(width) * scale)), int(std::floor(double(height) * scale)),
                 QImage::Format_ARGB32_Premultiplied);
    if (image.isNull()) return {};
    image.fill(Qt::transparent);
    // rlottie writes straight into the memory of the image, without a copy.
    const rlottie::Surface surface(reinterpret_cast<std::uint32_t*>(image.bits()), std::size_t(image.width()),
                                   std::size_t(image.height()), std::size_t(image.bytesPerLine()));
    contents->renderSync(std::size_t(std::clamp(frame, 0.0, frames - 1)), surface);
    return image;
}
