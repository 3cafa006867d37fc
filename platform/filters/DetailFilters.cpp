#include "platform/filters/DetailFilters.h"

#include "platform/filters/Blurs.h"
#include "platform/filters/Recolored.h"

namespace filters {

namespace {

float sane(double value, double high) {
    return value > 0 ? float(std::min(value, high)) : 0;
}

Ref<CIImage> soft(const Ref<CIImage>& image, double radius) {
    // A radius beyond the image's own size changes nothing more.
    const CGRect& extent = image->extent();
    return gaussianBlur(image->clampedToExtent(), std::min(radius, std::max(extent.width(), extent.height())));
}

// Differences are judged as the eye sees them: work(pixel, soft surroundings).
template <class Work>
Ref<CIImage> compared(const Ref<CIImage>& image, double radius, Work work) {
    return recoloredBeside(soft(image, radius), image, Form::lightColor, [work](Color c, Color around) {
        [[clang::always_inline]] return lightOf(work(seen(c), seen(around)));
    });
}

} // namespace

Ref<CIImage> sharpenLuminance(const Ref<CIImage>& image, double sharpness, double fineness) {
    const double radius = 1.69 * fineness;
    const float strength = sane(sharpness, 10);
    if (strength == 0) return image;
    return compared(image, radius, [strength](Color c, Color around) {
        const float more = (luminance(c) - luminance(around)) * strength;
        return Color{c.red + more, c.green + more, c.blue + more, c.alpha};
    });
}

Ref<CIImage> unsharpMask(const Ref<CIImage>& image, double radius, double intensity) {
    const float strength = sane(intensity, 10);
    if (strength == 0) return image;
    return compared(image, radius, [strength](Color c, Color around) {
        return Color{mixed(c.red, around.red, -strength), mixed(c.green, around.green, -strength),
                     mixed(c.blue, around.blue, -strength), c.alpha};
    });
}

Ref<CIImage> localContrast(const Ref<CIImage>& image, double radius, double intensity) {
    const float strength = sane(intensity, 10);
    if (strength == 0) return image;
    return compared(image, radius, [strength](Color c, Color around) {
        const float brightness = held(luminance(c), 1e-3f, 1), more = (brightness - luminance(around)) * strength;
        // The nearer to black or white, the less is left to give.
        const float room = 0.7f * (more < 0 ? brightness : 1 - brightness) + 1e-3f;
        const float factor = 1 + more / (1 + std::fabs(more) / room) / brightness;
        return Color{c.red * factor, c.green * factor, c.blue * factor, c.alpha};
    });
}

Ref<CIImage> noiseReduction(const Ref<CIImage>& image, double noiseLevel, double sharpness) {
    const float noise = sane(noiseLevel, 1) / 2, kept = sane(sharpness, 1);
    if (noise == 0) return image;
    return compared(image, 1.5, [noise, kept](Color c, Color around) {
        const float difference = std::fabs(luminance(c) - luminance(around));
        // The sharper, the sooner a difference counts as detail.
        const float part = smoothStep(noise * (1 - kept), noise * (2 - kept), difference);
        return Color{mixed(around.red, c.red, part), mixed(around.green, c.green, part),
                     mixed(around.blue, c.blue, part), c.alpha};
    });
}

Ref<CIImage> bloom(const Ref<CIImage>& image, double radius, double intensity) {
    return recoloredBeside(
        soft(image, radius), image, Form::lightColor, [strength = sane(intensity, 10)](Color c, Color around) {
            const float glow = strength * smoothStep(0, 0.8f, luminance(around));
            const auto lit = [&](float value, float light)
                                 __attribute__((always_inline)) { return value + glow * light * most(1 - value, 0); };
            return Color{lit(c.red, around.red), lit(c.green, around.green), lit(c.blue, around.blue), c.alpha};
        });
}

Ref<CIImage> gloom(const Ref<CIImage>& image, double radius, double intensity) {
    return recoloredBeside(
        soft(image, radius), image, Form::lightColor, [strength = sane(intensity, 1)](Color c, Color around) {
            const auto dull = [&](float value, float light) __attribute__((always_inline)) {
                return mixed(value, least(value, light) * (1 - 0.4f * least(value, 1)), strength);
            };
            return Color{dull(c.red, around.red), dull(c.green, around.green), dull(c.blue, around.blue), c.alpha};
        });
}

Ref<CIImage> edges(const Ref<CIImage>& image, double intensity) {
    const float strength = 0.8f * sane(intensity, 100);
    Recipe recipe;
    recipe.extent = image->extent();
    recipe.inputs = {image->clampedToExtent()};
    recipe.looksAt = [](const Area& area, std::size_t) { return area.grownBy(1, 1); };
    recipe.draw = [strength](const Area& area, const Sources& from) {
        const Pixels source = from.read(0, area.grownBy(1, 1), Form::painted);
        Pixels result = source.part(area);
        for (int channel = 0; channel < 3; ++channel) {
            for (int y = area.top; y < area.bottom; ++y) {
                const float *above = source.row(channel, y - 1) + 1, *here = source.row(channel, y) + 1,
                            *below = source.row(channel, y + 1) + 1;
                float* target = result.row(channel, y);
                for (int x = 0; x < area.width(); ++x) {
                    const float across =
                        above[x + 1] + 2 * here[x + 1] + below[x + 1] - above[x - 1] - 2 * here[x - 1] - below[x - 1];
                    const float down =
                        below[x - 1] + 2 * below[x] + below[x + 1] - above[x - 1] - 2 * above[x] - above[x + 1];
                    target[x] = strength * std::sqrt(across * across + down * down);
                }
            }
        }
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
