/*
 * Paints one dab of a brush on a small square: draw fills a disc for the kinds with a sharp edge
 * and lays a gray fade for the soft ones, and brushPreview hands back the picture.
 */
#include "Vantile/cutout/brushPreview.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGGradient.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

using BrushKind = MaskableView::BrushKind;

constexpr CGSize size{52, 52};
constexpr double gray = 0.7;

// Both stops have the same gray, so nothing but the opacity falls, from alpha at the middle (26 is
// half of 52) to zero at the radius.
void fade(CGContext& context, double alpha, double radius) {
    context.drawRadialGradient({{UIColor::gray(gray, alpha), UIColor::gray(gray, 0)}}, {26, 26}, 0, radius);
}

void draw(CGContext& context, BrushKind kind, const UIColor& color) {
    const CGPath disc = CGPath::oval({6, 6, 40, 40});
    switch (kind) {
    case BrushKind::soft:
        return fade(context, 1, 26);
    case BrushKind::smart:
        fade(context, 1, 26);
        // Drawn after the fade, because the sparkles lie partly over it.
        return UIImage::system(u"sparkles"_s)
            ->withTintColor(UIColor::white(), UIImageRenderingMode::alwaysOriginal)
            ->draw(context, {32, 2, 18, 18});
    case BrushKind::color:
        return context.fill(disc, color);
    case BrushKind::hard:
        return context.fill(disc, UIColor::gray(gray));
    case BrushKind::airbrush:
        return fade(context, 0.55, 22);
    }
}

} // namespace

Ref<UIImage> brushPreview(BrushKind kind, const UIColor& color) {
    return UIGraphicsImageRenderer(size).image([&](CGContext& context) { draw(context, kind, color); });
}
