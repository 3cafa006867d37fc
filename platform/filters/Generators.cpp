/*
 * Builds endless images whose recipes have no inputs. Each closure works a pixel out from its
 * place alone, so areas drawn apart fit together. The gradients reduce a place to a share between
 * 0 and 1 and leave the mixing to one common template.
 */
#include "platform/filters/Generators.h"

#include "platform/filters/EachPixel.h"
#include "platform/filters/Noise.h"
#include "platform/filters/Recipe.h"
#include "platform/graphics/UIColor.h"

namespace filters {

namespace {

// Mixing multiplied colours keeps the hue of a fully transparent end out of the gradient.
Color premultipliedLight(const UIColor& color) {
    const auto alpha = float(color.alpha());
    return {decoded(float(color.red())) * alpha, decoded(float(color.green())) * alpha,
            decoded(float(color.blue())) * alpha, alpha};
}

template <class Part>
Ref<CIImage> gradient(const UIColor& color0, const UIColor& color1, Part part) {
    const Color first = premultipliedLight(color0), second = premultipliedLight(color1);
    Recipe recipe;
    recipe.extent = CGRect::infinite();
    recipe.draw = [=](const Area& area, const Sources&) {
        Pixels pixels(area, Form::light);
        eachPlace(pixels,
                  [=](float x, float y, Color) { [[clang::always_inline]] return mixed(first, second, part(x, y)); });
        pixels.isOpaque = first.alpha == 1 && second.alpha == 1;
        return pixels;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace

Ref<CIImage> radialGradient(CGPoint center, double radius0, double radius1, const UIColor& color0,
                            const UIColor& color1) {
    const auto x0 = float(center.x), y0 = float(center.y), begin = float(radius0);
    // Equal radii give a sharp step instead of a division by zero. If the second radius is
    // smaller, the factor is negative: from 10 to 4, a distance of 7 gives -3 / -6 = 0.5.
    const auto perUnit = float(1 / (radius1 == radius0 ? 1e-6 : radius1 - radius0));
    return gradient(color0, color1, [=](float x, float y) {
        const float distance = std::sqrt((x - x0) * (x - x0) + (y - y0) * (y - y0));
        return held((distance - begin) * perUnit, 0, 1);
    });
}

Ref<CIImage> smoothLinearGradient(CGPoint point0, CGPoint point1, const UIColor& color0, const UIColor& color1) {
    const CGPoint way = point1 - point0;
    // The squared length makes the sum below a share of the way: from (0, 0) to (10, 0), x = 5
    // gives 5 * 10 / 100 = 0.5. Points that coincide leave the first colour throughout.
    const double length = std::max(way.x * way.x + way.y * way.y, 1e-12);
    const auto x0 = float(point0.x), y0 = float(point0.y), perX = float(way.x / length), perY = float(way.y / length);
    return gradient(color0, color1,
                    [=](float x, float y) { return smoothStep(0, 1, (x - x0) * perX + (y - y0) * perY); });
}

Ref<CIImage> randomGenerator() {
    Recipe recipe;
    recipe.extent = CGRect::infinite();
    recipe.draw = [](const Area& area, const Sources&) {
        Pixels pixels(area, Form::light);
        eachPlace(pixels, [](float x, float y, Color) {
            const std::uint32_t bits = noise(int(std::floor(x)), int(std::floor(y)));
            return Color{share(bits, 0), share(bits, 1), share(bits, 2), 1};
        });
        // As data, the numbers stay unbent when the form changes.
        pixels.isOpaque = pixels.isData = true;
        return pixels;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
