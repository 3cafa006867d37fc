/*
 * Builds images as recipes: an extent with functions that work out pixels once somebody asks. Draw
 * returns the pixels of an area, reading inputs if the recipe has any; paint, where there is one,
 * writes straight into a canvas and says whether it covered it. Operations leave their image as it
 * is and either return it when there is nothing to do or make a new recipe that holds it as an
 * input.
 */
#include "platform/filters/CIImage.h"

#include "platform/filters/Compositing.h"
#include "platform/filters/EachPixel.h"
#include "platform/filters/Edges.h"
#include "platform/filters/Placement.h"
#include "platform/filters/Recipe.h"
#include "platform/graphics/Blend.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIColor.h"
#include "platform/graphics/UIImage.h"

using namespace filters;

namespace {

// A null image leaves the recipe at its defaults. The functions hold the pixels themselves, so
// they do not need the CGImage to live on.
Recipe bitmap(const Ref<CGImage>& image) {
    Recipe recipe;
    if (!image) return recipe;
    recipe.extent = {0, 0, double(image->width()), double(image->height())};
    recipe.draw = [bits = image->pixels(), isGray = image->isGray(),
                   hasAlpha = image->hasAlpha()](const Area& area, const Sources& from) {
        // Light is delivered only when the reader wants it and the bitmap is opaque colour; grey
        // numbers and pixels with alpha come as painted.
        Pixels pixels(area, !isGray && !hasAlpha && isLight(from.wanted) ? Form::light : Form::painted);
        // Nothing is clamped, so the area has to lie within the bitmap.
        const uchar* row = bits.constScanLine(area.top);
        if (isGray) {
            pixels.readGray(row + area.left, bits.bytesPerLine());
        } else {
            pixels.readBytes(reinterpret_cast<const std::uint32_t*>(row) + area.left, bits.bytesPerLine() / 4,
                             hasAlpha);
        }
        return pixels;
    };
    // Grey has one byte a pixel and cannot be copied as Pixel, so it gets no paint and is rendered
    // through draw.
    if (image->isGray()) {
        recipe.mask = {image->pixels(), 0, 0};
        return recipe;
    }
    recipe.paint = [bits = image->pixels(), hasAlpha = image->hasAlpha()](const Canvas& canvas) {
        for (int y = canvas.area.top; y < canvas.area.bottom; ++y) {
            const auto* row = reinterpret_cast<const Pixel*>(bits.constScanLine(y)) + canvas.area.left;
            // Opaque pixels replace whatever the canvas holds, so copying is enough; others are
            // blended over it.
            hasAlpha ? blend(CGBlendMode::normal, canvas.row(y), row, std::size_t(canvas.width()))
                     : void(std::copy_n(row, canvas.width(), canvas.row(y)));
        }
        return !hasAlpha;
    };
    return recipe;
}

Recipe plain(const UIColor& color) {
    Recipe recipe;
    recipe.extent = CGRect::infinite();
    const auto alpha = float(color.alpha());
    // Multiplied by alpha: pure red at alpha 0.5 becomes (0.5, 0, 0, 0.5).
    const Color painted{float(color.red()) * alpha, float(color.green()) * alpha, float(color.blue()) * alpha, alpha};
    recipe.draw = [painted](const Area& area, const Sources&) {
        Pixels pixels(area, Form::painted);
        eachPixel(pixels, [painted](Color) { return painted; });
        pixels.isOpaque = painted.alpha == 1;
        return pixels;
    };
    // Filling overwrites the canvas, which is only right for an opaque colour.
    if (painted.alpha != 1) return recipe;
    recipe.paint = [pixel = color.premultipliedPixel()](const Canvas& canvas) {
        for (int y = canvas.area.top; y < canvas.area.bottom; ++y)
            std::fill_n(canvas.row(y), canvas.width(), pixel);
        return true;
    };
    return recipe;
}

// Ref wants a pointer that is not const. Nothing is changed through it, since an image's recipe is
// const.
Ref<CIImage> itself(const CIImage* image) {
    return const_cast<CIImage*>(image);
}

} // namespace

CIImage::CIImage(const Ref<CGImage>& image)
    : CIImage(bitmap(image)) {}

CIImage::CIImage(const UIColor& color)
    : CIImage(plain(color)) {}

CIImage::CIImage(Recipe recipe)
    : recipe_(std::make_unique<Recipe>(std::move(recipe))) {}

// Stands here because the header only declares Recipe, and destroying the pointer needs the whole
// type.
CIImage::~CIImage() = default;

Ref<CIImage> CIImage::empty() {
    Recipe recipe;
    // Leaves the canvas untouched and reports that it is not covered.
    recipe.paint = [](const Canvas&) { return false; };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> CIImage::ofFilm(const Ref<CGImage>& image) {
    Recipe recipe = bitmap(image);
    recipe.film = [image] { return image; };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> CIImage::ofFilm(CGSize size, std::function<void(const Canvas& part)> read,
                             std::function<Ref<CGImage>()> whole) {
    Recipe recipe;
    recipe.extent = {{}, size};
    // Always reports an opaque result, so read has to fill every pixel of the part.
    recipe.paint = [read = std::move(read)](const Canvas& part) {
        read(part);
        return true;
    };
    // Made from paint, which must be set before this line.
    recipe.draw = drawnBy(recipe.paint);
    recipe.film = std::move(whole);
    return make<CIImage>(std::move(recipe));
}

const CGRect& CIImage::extent() const {
    return recipe_->extent;
}

Ref<CIImage> CIImage::transformed(const CGAffineTransform& transform) const {
    return transform.isIdentity() ? itself(this) : moved(itself(this), transform);
}

Ref<CIImage> CIImage::oriented(UIImageOrientation orientation) const {
    if (extent().isEmpty() || extent().isInfinite()) return itself(this);
    const CGAffineTransform turn = uprighting(orientation);
    // The shift is dropped here and worked out anew, so that the top left corner stays put. Take
    // the extent from (10, 20) to (40, 60) and a turn of (x, y) to (-y, x): it lands at (-60, 10),
    // is shifted by (70, 10) and ends from (10, 20) to (50, 50).
    const CGAffineTransform around{turn.a, turn.b, turn.c, turn.d, 0, 0};
    const CGRect turned = applying(extent(), around);
    return transformed(around.concatenating(
        CGAffineTransform::translation(extent().minX() - turned.minX(), extent().minY() - turned.minY())));
}

Ref<CIImage> CIImage::cropped(const CGRect& rect) const {
    const CGRect shared = extent().intersection(rect);
    // Written as negations so that sizes that are not numbers count as empty too.
    if (shared.isEmpty() || !(shared.width() > 0) || !(shared.height() > 0)) return empty();
    if (shared == extent()) return itself(this);

    // Where the cut goes through pixels, they count in part, so that a moving edge moves evenly. The image's own edges
    // stay as they are.
    constexpr float endless = 1e30f;
    const float left = shared.minX() > extent().minX() ? float(shared.minX()) : -endless,
                top = shared.minY() > extent().minY() ? float(shared.minY()) : -endless,
                right = shared.maxX() < extent().maxX() ? float(shared.maxX()) : endless,
                bottom = shared.maxY() < extent().maxY() ? float(shared.maxY()) : endless;
    const Area whole = coveredPart(shared);

    Recipe recipe;
    recipe.extent = shared;
    recipe.inputs = {itself(this)};
    recipe.effort = Recipe::Effort::none;
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels pixels = from.read(0, area);
        if (whole.contains(area)) return pixels;
        // Coverage scales colour and alpha alike, which is only right once colours are multiplied
        // by alpha.
        pixels.convert(multiplied(pixels.form()));
        pixels.isOpaque = false;
        eachPlace(pixels, [=](float x, float y, Color c) {
            // With left at 10.25, the place 10.5 counts 0.75 and 9.5 counts 0. An endless side
            // always gives 1.
            const float coverage = held(x + 0.5f - left, 0, 1) * held(right - x + 0.5f, 0, 1) *
                                   held(y + 0.5f - top, 0, 1) * held(bottom - y + 0.5f, 0, 1);
            return Color{c.red * coverage, c.green * coverage, c.blue * coverage, c.alpha * coverage};
        });
        return pixels;
    };
    // A cut along whole pixels needs no coverage, so the input's paint serves as it is; if it has
    // none, draw is used.
    if (shared == shared.integral()) recipe.paint = recipe_->paint;
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> CIImage::clampedToExtent() const {
    if (extent().isInfinite() || extent().isEmpty()) return itself(this);
    Recipe recipe;
    recipe.extent = CGRect::infinite();
    recipe.inputs = {itself(this)};
    recipe.effort = Recipe::Effort::none;
    const Area solid = solidPart(extent());
    // Only the nearest pixels of the solid part are asked for, even when the area lies far
    // outside.
    recipe.looksAt = [=](const Area& area, std::size_t) { return nearest(area, solid); };
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels pixels = from.read(0, nearest(area, solid));
        return pixels.area() == area ? std::move(pixels) : extended(pixels, area);
    };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> CIImage::composited(const Ref<CIImage>& background) const {
    return blended(CGBlendMode::normal, itself(this), background);
}
