/*
 * Colours pictures, and turns gradients into images and pattern colours. The pixels of a gradient
 * come from `paint`, which draws a snapshot of a layer: `gradientImage` uses it at one pixel a
 * point, `patternTile` at a scale that keeps long texts cheap. `tinted` mixes pixels row by row in
 * a copy, while `fillAlpha` leaves the composing to the graphics context. A pattern colour carries
 * its `Gradient` along as its origin, which is how `gradientOf` finds it again.
 */
#include "gradients/Tinting.h"

#include "gradients/GradientLayers.h"
#include "platform/graphics/Blend.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/Pixel.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"

#include <QBrush>
#include <QPainter>

#include <cmath>

namespace {

// Remembers what a pattern shows, so that it can be stored.
struct GradientOrigin : Object {
    explicit GradientOrigin(const Gradient& gradient)
        : gradient(gradient) {}

    const Gradient gradient;
};

void paint(CGContext& context, GradientType type, const UIColor& color, CGSize size) {
    const auto layer = gradientLayer(type, color);
    layer->setFrame({{}, size});
    render(snapshot(*layer), context);
}

// Patterns begin at (0, 0) and repeat, so what lies before that comes at the end. Colours run so softly that a tile
// needs few pixels, however long the text is.
Ref<UIImage> patternTile(GradientType type, const CGRect& frame) {
    constexpr double mostPixels = 2048;
    // A frame of 4096 by 100 gives a scale of 0.5, one below 2048 stays at 1. The 1.0 among the
    // lengths keeps an empty frame from dividing by zero.
    const double scale = std::min(1.0, mostPixels / std::max({frame.width(), frame.height(), 1.0}));
    // Rounds up to whole pixels and goes back to points, so that a tile ends on a pixel border
    // where the next one begins. The 0.001 takes up errors of floating point: 10.0004 at scale 1
    // stays 10 and does not become 11. A length of zero becomes one pixel.
    const auto whole = [scale](double length) { return std::max(std::ceil(length * scale - 0.001), 1.0) / scale; };
    const CGSize size{whole(frame.width()), whole(frame.height())};
    const auto image =
        UIGraphicsImageRenderer(size, scale).image([&](CGContext& context) { paint(context, type, {}, size); });
    if (!image || frame.origin == CGPoint()) return image;
    QImage tile(image->cgImage()->pixels().size(), QImage::Format_ARGB32_Premultiplied);
    QPainter painter(&tile);
    // The new image has memory with undefined contents, so the brush has to replace it and not
    // blend with it.
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    // With a tile 10 pixels wide and a frame that begins at -3, pixel 0 shows pixel 3 of the
    // image, and its pixels 0 to 2 land at 7 to 9.
    painter.setBrushOrigin(int(std::lround(frame.minX() * scale)), int(std::lround(frame.minY() * scale)));
    painter.fillRect(tile.rect(), QBrush(image->cgImage()->pixels()));
    // The painter must let go of the tile before it is moved away.
    painter.end();
    return make<UIImage>(make<CGImage>(std::move(tile)), scale);
}

Ref<UIImage> redrawn(const Ref<UIImage>& image, const std::function<void(CGContext&, const CGRect&)>& draw) {
    const auto result = UIGraphicsImageRenderer(image->size(), image->scale()).image([&](CGContext& context) {
        draw(context, {{}, image->size()});
    });
    return result ? result : image;
}

} // namespace

Ref<UIImage> tinted(const Ref<UIImage>& image, const std::optional<Gradient>& gradient) {
    if (!gradient) return image;
    // Symbols and drawings have pixels for a given size only.
    const auto picture = image->cgImage() ? upright(image)->cgImage() : image->cgImage(image->size(), image->scale());
    if (!picture) return image;
    // The loop below relies on this format: 32 bits a pixel, with the alpha in the top byte.
    QImage pixels = picture->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    const auto width = std::size_t(pixels.width());
    const bool isPlain = gradient->type == GradientType::color;
    // Measured in pixels, not points, so that row y of the gradient belongs to row y of the
    // picture.
    const CGRect all(0, 0, pixels.width(), pixels.height());
    const auto colors = isPlain ? nullptr : gradientImage(gradient->type, {}, all);
    if (!isPlain && !colors) return image;
    // Held until the loop is done, because `above` points into its rows.
    const QImage gradientPixels = colors ? colors->cgImage()->pixels() : QImage();
    // For a plain colour this one row serves for each row of the picture.
    std::vector<Pixel> tint(width, gradient->color.premultipliedPixel()), mixed(width);
    for (int y = 0; y < pixels.height(); ++y) {
        auto* row = reinterpret_cast<Pixel*>(pixels.scanLine(y));
        const Pixel* above = isPlain ? tint.data() : reinterpret_cast<const Pixel*>(gradientPixels.constScanLine(y));
        // The colours mix as if all were opaque, else soft edges would come out dark. Then the alpha comes back.
        for (std::size_t x = 0; x < width; ++x)
            mixed[x] = qUnpremultiply(row[x]) | 0xFF000000;
        // The result lands in `mixed`, while `row` still has the old alpha. The next loop scales
        // by it, so a pixel with alpha 128 gets about half of the mixed colour.
        blend(gradient->blendMode, mixed.data(), above, width);
        for (std::size_t x = 0; x < width; ++x)
            row[x] = scaled(mixed[x], row[x] >> 24);
    }
    return image->withPixels(make<CGImage>(std::move(pixels)));
}

Ref<UIImage> fillAlpha(const Ref<UIImage>& image, const UIColor& fillColor) {
    return redrawn(image, [&](CGContext& context, const CGRect& rect) {
        // The order matters: the fill covers everything first, then `destinationIn` keeps it only
        // as far as the picture is opaque. Where the picture has half alpha, half of the fill is
        // left.
        context.fill(rect, fillColor);
        image->draw(context, rect, CGBlendMode::destinationIn);
    });
}

Ref<UIImage> gradientImage(GradientType type, const UIColor& color, const CGRect& frame) {
    const CGSize size{std::max(frame.width(), 1.0), std::max(frame.height(), 1.0)};
    return UIGraphicsImageRenderer(size, 1).image([&](CGContext& context) { paint(context, type, color, size); });
}

UIColor gradientPatternColor(GradientType type, const std::optional<UIColor>& color, const CGRect& frame) {
    // White also stands in when no tile could be drawn, so the caller gets a usable colour either
    // way.
    if (!color) return UIColor::white();
    if (type == GradientType::color) return *color;
    const auto image = patternTile(type, frame);
    return image ? UIColor::pattern(image, make<GradientOrigin>(Gradient(type, *color))) : UIColor::white();
}

Gradient gradientOf(const UIColor& color) {
    // A colour whose origin is missing or of another type gives null here and is wrapped as it is.
    const auto origin = as<GradientOrigin>(color.patternOrigin());
    return origin ? origin->gradient : Gradient(color);
}
