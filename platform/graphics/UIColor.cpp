/*
 * Converts colours to and from hue, saturation and brightness, wraps images as pattern colours,
 * and turns colours into pixels and hashes. A pattern sits in a shared constant record, so copies
 * of a colour refer to the same one.
 */
#include "platform/graphics/UIColor.h"

#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <cmath>

struct UIColor::Pattern {
    Ref<UIImage> image;
    Ref<Object> origin;
};

UIColor UIColor::hsb(double hue, double saturation, double brightness, double alpha) {
    // Whole turns fall away: hues of 1.25 and -0.75 both become 0.25, which is sector 1.5.
    const double sector = (hue - std::floor(hue)) * 6;
    const auto component = [&](double offset) {
        // Each component follows the same curve, shifted by its offset. For a hue of 1/3 at full
        // saturation and brightness the sector is 2: k is 1 for red, 5 for green and 3 for blue,
        // which gives 0, 1 and 0.
        const double k = std::fmod(offset + sector, 6);
        return brightness * (1 - saturation * std::clamp(std::min(k, 4 - k), 0.0, 1.0));
    };
    return {component(5), component(3), component(1), alpha};
}

std::optional<UIColor::HSB> UIColor::hsb() const {
    if (isPattern()) return std::nullopt;
    const double brightness = std::max({red(), green(), blue()});
    const double chroma = brightness - std::min({red(), green(), blue()});
    double sector = 0;
    // Greys have no hue, and the branches below would divide by 0.
    if (chroma == 0) {
        sector = 0;
    } else if (brightness == red()) {
        // Adding 6 keeps the sector from going below 0: red 1, green 0 and blue 0.5 give -0.5 + 6
        // = 5.5.
        sector = (green() - blue()) / chroma + (green() < blue() ? 6 : 0);
    } else if (brightness == green()) {
        sector = (blue() - red()) / chroma + 2;
    } else {
        sector = (red() - green()) / chroma + 4;
    }
    return HSB{sector / 6, brightness == 0 ? 0 : chroma / brightness, brightness, alpha()};
}

UIColor UIColor::pattern(const Ref<UIImage>& image, const Ref<Object>& origin) {
    UIColor color;
    color.isGrayscale = false;
    color.tile = std::make_shared<const Pattern>(image, origin);
    return color;
}

Ref<UIImage> UIColor::patternImage() const {
    return tile ? tile->image : nullptr;
}

Ref<Object> UIColor::patternOrigin() const {
    return tile ? tile->origin : nullptr;
}

UIColor UIColor::withAlphaComponent(double alpha) const {
    UIColor color = *this;
    // A pattern comes back unchanged.
    if (!isPattern()) color.components[3] = alpha;
    return color;
}

std::uint32_t UIColor::premultipliedPixel() const {
    const double opacity = std::clamp(alpha(), 0.0, 1.0);
    const auto byte = [](double value) { return static_cast<std::uint32_t>(std::lround(value * 255)); };
    const auto color = [&](double value) { return byte(std::clamp(value, 0.0, 1.0) * opacity); };
    // Alpha is in the top byte, then red, green and blue, each already multiplied by it: full red
    // at an alpha of 0.5 gives 0x80800000.
    return byte(opacity) << 24 | color(red()) << 16 | color(green()) << 8 | color(blue());
}

std::size_t std::hash<UIColor>::operator()(const UIColor& color) const noexcept {
    // The origin of a pattern is left out, so colours that differ only in it share a hash.
    // Multiplying before each step makes the order count, so swapping red and blue generally
    // changes the result.
    std::size_t result = std::hash<Ref<UIImage>>{}(color.patternImage());
    for (const double component : {color.red(), color.green(), color.blue(), color.alpha()}) {
        result = result * 1000003 ^ std::hash<double>{}(component);
    }
    return result;
}
