#pragma once

#include "platform/foundation/Object.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>

class Coder;
class QString;
class UIImage;

// A colour in sRGB, straight alpha; or a picture that tiles what it fills. `UIColor()` is clear.
class UIColor {
public:
    UIColor() = default;
    UIColor(double red, double green, double blue, double alpha = 1)
        : components{red, green, blue, alpha}
        , isGrayscale(false) {}

    static UIColor clear() { return {}; }
    static UIColor black() { return gray(0); }
    static UIColor white() { return gray(1); }
    static UIColor gray(double white, double alpha = 1) {
        UIColor color(white, white, white, alpha);
        color.isGrayscale = true;
        return color;
    }
    // Each in 0…1; the hue goes once round the circle.
    static UIColor hsb(double hue, double saturation, double brightness, double alpha = 1);

    // A colour of the asset catalogue or of the system ("magnetColor", "systemRed"). An unknown name is a mistake in
    // the code: it is reported and gives black.
    static UIColor named(const QString& name);

    // Tiles from the top left of whatever is painted on. `origin` is what the picture was made from, carried along.
    static UIColor pattern(const Ref<UIImage>& image, const Ref<Object>& origin = nullptr);
    bool isPattern() const { return tile != nullptr; }
    Ref<UIImage> patternImage() const;
    Ref<Object> patternOrigin() const;

    // All 0 for a pattern.
    double red() const { return components[0]; }
    double green() const { return components[1]; }
    double blue() const { return components[2]; }
    double alpha() const { return components[3]; }
    // 2 for a colour made from a grey value (the value and alpha), else 4.
    int numberOfComponents() const { return isGrayscale ? 2 : 4; }

    struct HSB {
        double hue, saturation, brightness, alpha;
    };
    // Nothing for a pattern.
    std::optional<HSB> hsb() const;

    UIColor withAlphaComponent(double alpha) const;

    // 0xAARRGGBB, clamped and premultiplied: a pixel.
    std::uint32_t premultipliedPixel() const;

    // Neither the way in which a colour was made nor the origin of its pattern counts.
    bool operator==(const UIColor& other) const {
        return components == other.components && patternImage() == other.patternImage();
    }

private:
    struct Pattern;

    std::array<double, 4> components{};
    bool isGrayscale = true;
    std::shared_ptr<const Pattern> tile;
};

template <>
struct std::hash<UIColor> {
    std::size_t operator()(const UIColor& color) const noexcept;
};

// A list that holds the colour's keyed archive. Patterns have none.
void code(Coder& c, UIColor& color);
