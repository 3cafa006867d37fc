#include "gradients/Tinting.h"

#include "gradients/GradientLayers.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"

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

Ref<UIImage> redrawn(const Ref<UIImage>& image, const std::function<void(CGContext&, const CGRect&)>& draw) {
    const auto result = UIGraphicsImageRenderer(image->size(), image->scale()).image([&](CGContext& context) {
        draw(context, {{}, image->size()});
    });
    return result ? result : image;
}

} // namespace

Ref<UIImage> tinted(const Ref<UIImage>& image, const std::optional<Gradient>& gradient) {
    if (!gradient) return image;
    return redrawn(image, [&](CGContext& context, const CGRect& rect) {
        context.fill(rect, UIColor::black());
        image->draw(context, rect);
        context.setBlendMode(gradient->blendMode);
        paint(context, gradient->type, gradient->color, rect.size);
        image->draw(context, rect, CGBlendMode::destinationIn);
    });
}

Ref<UIImage> fillAlpha(const Ref<UIImage>& image, const UIColor& fillColor) {
    return redrawn(image, [&](CGContext& context, const CGRect& rect) {
        context.fill(rect, fillColor);
        image->draw(context, rect, CGBlendMode::destinationIn);
    });
}

Ref<UIImage> gradientImage(GradientType type, const UIColor& color, const CGRect& frame) {
    const CGSize size{std::max(frame.width(), 1.0), std::max(frame.height(), 1.0)};
    return UIGraphicsImageRenderer(size, 1).image([&](CGContext& context) { paint(context, type, color, size); });
}

UIColor gradientPatternColor(GradientType type, const std::optional<UIColor>& color, const CGRect& frame) {
    if (!color) return UIColor::white();
    if (type == GradientType::color) return *color;
    const auto image = gradientImage(type, *color, frame);
    return image ? UIColor::pattern(image, make<GradientOrigin>(Gradient(type, *color))) : UIColor::white();
}

Gradient gradientOf(const UIColor& color) {
    const auto origin = as<GradientOrigin>(color.patternOrigin());
    return origin ? origin->gradient : Gradient(color);
}
