/*
 * Makes a bitmap of the size in points times the scale, lets the caller's function paint on it
 * through a context, and wraps the pixels as an image of that same scale.
 */
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

UIGraphicsImageRenderer::UIGraphicsImageRenderer(CGSize size, double scale, bool opaque)
    : size(size)
    , scale(scale)
    , opaque(opaque) {}

Ref<UIImage> UIGraphicsImageRenderer::image(const std::function<void(CGContext&)>& draw) const {
    // A started pixel counts as a whole one: 10.3 points at scale 2 give 21. The 0.001 keeps a
    // product like 20.0000001 at 20.
    const double width = std::ceil(size.width * scale - 0.001), height = std::ceil(size.height * scale - 0.001);
    // A painter reaches no further.
    constexpr double longest = 32767;
    if (!isBearable(width, height) || std::max(width, height) > longest) return nullptr;

    QImage pixels(int(width), int(height), opaque ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied);
    if (pixels.isNull()) return nullptr;
    pixels.fill(opaque ? Qt::black : Qt::transparent);
    {
        // The context ends with this block, before the pixels it paints on are moved away.
        CGContext context(pixels, scale);
        draw(context);
    }
    return make<UIImage>(make<CGImage>(std::move(pixels)), scale);
}
