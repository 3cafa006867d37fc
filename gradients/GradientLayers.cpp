/*
 * Builds the layer that shows a gradient type. Stops become one CAGradientLayer, along a line or
 * around a point, and several of these can be stacked with blend modes. Types that need round
 * gradients, half-transparent colours or a background are put together by hand; the others come
 * from the table of presets, which knows only opaque colours along a line. Each call makes new
 * layers, so a caller may change or place what it gets.
 */
#include "gradients/GradientLayers.h"

#include "PellamFoundation/HexColors.h"
#include "gradients/GradientPresets.h"
#include "platform/layers/CAGradientLayer.h"

namespace {

// Location 0 is the start point and 1 the end point. A stop past 1 is never reached within the
// line and only sets how far the colour has changed by its end.
struct Stop {
    UIColor color;
    double location;
};

// Colours and locations go to the layer as two lists that belong together by index, which is why
// they are filled in one loop.
Ref<CAGradientLayer> gradient(CAGradientLayerType type, const GradientDirection& way, const std::vector<Stop>& stops) {
    std::vector<UIColor> colors;
    std::vector<double> locations;
    for (const Stop& stop : stops) {
        colors.push_back(stop.color);
        locations.push_back(stop.location);
    }
    auto layer = make<CAGradientLayer>();
    layer->setType(type);
    layer->setStartPoint(way.startPoint);
    layer->setEndPoint(way.endPoint);
    layer->setColors(colors);
    layer->setLocations(locations);
    return layer;
}

Ref<CAGradientLayer> axial(const GradientDirection& way, const std::vector<Stop>& stops) {
    return gradient(CAGradientLayerType::axial, way, stops);
}

// From the middle to a corner of the box that the last colour touches.
Ref<CAGradientLayer> radial(CGPoint middle, CGPoint corner, const std::vector<Stop>& stops) {
    // The distance to the corner is the radius in each direction, in parts of the box. From 0.5,
    // 0.5 to 1.5, 1.5 it is a whole width and a whole height, so the last colour lies outside and
    // the box shows only the inner half or so.
    return gradient(CAGradientLayerType::radial, {middle, corner}, stops);
}

// Changes the layer it is given and returns the same one, so that calls can be nested in a stack.
// The mode mixes it with what lies below.
Ref<CALayer> blended(const char* blendMode, const Ref<CALayer>& layer) {
    layer->setCompositingFilter(QLatin1String(blendMode));
    return layer;
}

// The first layer lies lowest. All follow the size of the whole.
Ref<CALayer> stack(const UIColor& background, std::initializer_list<Ref<CALayer>> layers) {
    auto whole = make<CALayer>();
    whole->setBackgroundColor(background);
    for (const auto& layer : layers)
        whole->addSublayer(layer);
    return whole;
}

UIColor white(double alpha) {
    return UIColor::gray(1, alpha);
}

UIColor black(double alpha) {
    return UIColor::gray(0, alpha);
}

// Heights count downwards, so the way up starts at 1.
constexpr GradientDirection up{{0.5, 1}, {0.5, 0}};
constexpr GradientDirection down{{0.5, 0}, {0.5, 1}};
constexpr GradientDirection toTheLeft{{1, 0.5}, {0, 0.5}};
constexpr GradientDirection toTheRight{{0, 0.5}, {1, 0.5}};

Ref<CALayer> presetLayer(GradientType type) {
    switch (type) {
    case GradientType::tirennesSmile:
        return radial({0.5, 0.5}, {1.5, 1.5}, {{rgb(0x16D9E3), 0}, {rgb(0x30C7EC), 0.47}, {rgb(0x46AEF7), 1}});
    case GradientType::coupDeGrace:
        return stack(rgb(0xDCD9D4),
                     {blended("screenBlendMode", radial({0.5, 0}, {1.5, 2}, {{white(0.01), 0}, {black(0.01), 1}})),
                      blended("softLightBlendMode", axial(down, {{white(0.05), 0}, {black(0.05), 1}}))});
    case GradientType::loonCrest:
        return stack(rgb(0x989898),
                     {blended("multiplyBlendMode", axial(down, {{white(0.15), 0}, {black(0.15), 1}})),
                      blended("multiplyBlendMode", radial({0.5, 0}, {0.5, 1}, {{white(0.4), 0}, {black(0.4), 1.2}}))});
    case GradientType::aboveClouds:
        // The background does not matter here, as the lowest gradient is opaque and covers it.
        return stack(
            {}, {axial(toTheLeft, {{rgb(0xBDBBBE), 0}, {rgb(0x9D9EA3), 1}}),
                 blended("lightenBlendMode",
                         radial({0.88, 0}, {2.38, 1.5},
                                {{white(0.25), 0}, {rgb(0xFEFEFE).withAlphaComponent(0.25), 0.01}, {black(0.25), 1}})),
                 blended("softLightBlendMode", radial({0.5, 0}, {1.5, 1}, {{white(0.3), 0}, {black(0.3), 1}}))});
    case GradientType::sharpGlass: {
        // From half white to half black, which lightens the grey below: where it is the darker of the two, that is a
        // fifth of the way on, nothing is left of it.
        auto layer = axial(toTheRight, {{white(0.5), 0}, {white(0), 0.2}});
        // The background lies beneath the gradient of the same layer, so one layer is enough.
        layer->setBackgroundColor(rgb(0xC9CCD3));
        return layer;
    }
    case GradientType::raccoonBack:
        return stack({}, {axial(toTheRight, {{rgb(0xBCC5CE), 0}, {rgb(0x929EAD), 1}}),
                          blended("screenBlendMode", radial({0, 0}, {1, 1}, {{white(0.3), 0}, {black(0.3), 1}}))});
    case GradientType::elegance:
        // The first colour stays even from the middle to 0.59 of a radius of 0.74, about 0.44 of
        // the box, and only then begins to change.
        return stack({}, {radial({0.73, 0.73}, {1.47, 1.47}, {{rgb(0xEADFDF), 0.59}, {rgb(0xECE2DF), 1}}),
                          blended("screenBlendMode",
                                  radial({0.91, 0.91}, {2.37, 2.37}, {{white(0.1), 0.47}, {black(0.1), 1}}))});
    case GradientType::chemicAqua:
        return stack(rgb(0xCDDCDC),
                     {blended("screenBlendMode", radial({0.5, 1}, {1.3, 1.8}, {{white(0.5), 0}, {black(0.5), 1}})),
                      blended("overlayBlendMode", axial(down, {{white(0.25), 0}, {black(0.25), 1}}))});
    case GradientType::fullMetal:
        // The second gradient is a faint light band, strongest at 0.61, between two faintly
        // darkened areas.
        return stack({}, {axial(down, {{rgb(0xD5DEE7), 0}, {rgb(0xE8EBF2), 0.5}, {rgb(0xE2E7ED), 1}}),
                          axial(down, {{black(0.02), 0.5}, {white(0.02), 0.61}, {black(0.02), 0.73}}),
                          blended("colorBurnBlendMode",
                                  axial(GradientDirection::degree(33), {{white(0.2), 0}, {black(0.2), 1}}))});
    case GradientType::slickCarbon:
        // The last stop lies at 1.5, so at the lower edge the colour has gone only 0.6 / 1.1, or
        // 55 percent, of the way from 0x3F to 0x1C, to about 0x2C.
        return stack({}, {axial(down, {{rgb(0x323232), 0}, {rgb(0x3F3F3F), 0.4}, {rgb(0x1C1C1C), 1.5}}),
                          blended("multiplyBlendMode", axial(up, {{white(0.4), 0}, {black(0.25), 1.25}}))});
    case GradientType::earlGray:
        return stack(
            rgb(0xE4E4E1),
            {radial({0.5, 0}, {1.5, 1}, {{white(0.03), 0}, {black(0.03), 1}}),
             blended("multiplyBlendMode", axial(up, {{white(0.1), 0}, {rgb(0x8F989D).withAlphaComponent(0.6), 1}}))});
    default: {
        const GradientPreset& preset = gradientPreset(type);
        std::vector<Stop> stops;
        // A preset with fewer locations than colours throws std::out_of_range here. The default of
        // 0 and 1 does for two colours; a third needs its own list.
        for (std::size_t i = 0; i < preset.colors.size(); ++i)
            stops.push_back({rgb(preset.colors[i]), preset.locations.at(i)});
        return axial(preset.direction, stops);
    }
    }
}

} // namespace

// A plain colour is a gradient between two equal stops, so both kinds are shown by a layer and the
// direction makes no difference.
Ref<CALayer> gradientLayer(GradientType type, const UIColor& color) {
    return type == GradientType::color ? axial(up, {{color, 0}, {color, 1}}) : presetLayer(type);
}

QString gradientPresetDisplayName(GradientType type) {
    return QString::fromUtf8(gradientPreset(type).displayName);
}
