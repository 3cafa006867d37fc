#include "Vantile/items/GlassinessInfo.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"
#include "platform/layers/CAFilter.h"

namespace {

const char* tipKey(GlassinessInfo::MaterialType type) {
    switch (type) {
        using enum GlassinessInfo::MaterialType;
    case none:
        break;
    case materialLight:
        return "viewer.tip_material_light";
    case materialDark:
        return "viewer.tip_material_dark";
    case materialClearGlass:
        return "viewer.tip_material_clear_glass";
    case materialMonochrome:
        return "viewer.tip_material_monochrome";
    case materialFrostedBlur:
        return "viewer.tip_material_frostedblur";
    case materialGlassBlur:
        return "viewer.tip_material_glassblur";
    case materialWarmGlassBlurFilter:
        return "viewer.tip_material_warm_glass_blur_filter";
    case materialInvertedGlassBlurFilter:
        return "viewer.tip_material_inverted_glass_blur_filter";
    }
    return "viewer.tip_none";
}

} // namespace

GlassinessInfo::GlassinessInfo(MaterialType materialType, std::optional<double> materialValue,
                               const Gradient& tintColor)
    : materialType(materialType)
    , materialValue(materialValue.value_or(materialType == MaterialType::materialClearGlass ? 0.075 : 0.5))
    , materialTintColor(tintColor) {}

bool GlassinessInfo::isEqual(const FilterBasicInfo& other) const {
    if (!isSameKind(other)) return false;
    const auto& glass = static_cast<const GlassinessInfo&>(other);
    return materialValue == glass.materialValue && materialTintColor == glass.materialTintColor;
}

Ref<FilterBasicInfo> GlassinessInfo::copy() const {
    return make<GlassinessInfo>(*this);
}

QString GlassinessInfo::tipText() const {
    return localized(QString::fromLatin1(tipKey(materialType)));
}

double GlassinessInfo::maximumValue() const {
    return materialType == MaterialType::materialClearGlass ? 0.15 : 1;
}

std::vector<double> GlassinessInfo::stepValues() const {
    std::vector<double> steps;
    if (materialType == MaterialType::materialClearGlass) {
        for (int percent = 1; percent <= 14; ++percent)
            steps.push_back(percent / 100.0);
    }
    return steps;
}

std::vector<CAFilter> GlassinessInfo::backdropFilters() const {
    switch (materialType) {
        using enum MaterialType;
    case none:
    case materialClearGlass:
        break;
    case materialLight:
        return materialFilters(2);
    case materialDark:
        return materialFilters(1);
    case materialMonochrome:
        return monochromeFilters();
    case materialFrostedBlur:
        return frostedFilters(0.5);
    case materialGlassBlur:
        return glassBlurFilters();
    case materialWarmGlassBlurFilter:
        return warmGlassFilters();
    case materialInvertedGlassBlurFilter:
        return invertedGlassFilters();
    }
    return {};
}

std::vector<CAFilter> GlassinessInfo::glassBlurFilters() const {
    return {CAFilter::gaussianBlur(materialValue * 25)};
}

std::vector<CAFilter> GlassinessInfo::invertedGlassFilters() const {
    return {CAFilter::gaussianBlur(materialValue * 20), CAFilter::colorInvert()};
}

std::vector<CAFilter> GlassinessInfo::warmGlassFilters() const {
    return {CAFilter::gaussianBlur(materialValue * 20), CAFilter::colorHueRotate(materialValue * 0.5),
            CAFilter::colorSaturate(materialValue * 0.7)};
}

std::vector<CAFilter> GlassinessInfo::monochromeFilters() const {
    return {CAFilter::gaussianBlur(materialValue * 20), CAFilter::colorMonochrome(1)};
}

std::vector<CAFilter> GlassinessInfo::materialFilters(double factor) const {
    const double brighter = factor * 1.5 * 0.15;
    return {CAFilter::gaussianBlur(materialValue * 30), CAFilter::colorSaturate(1.7),
            CAFilter::colorMatrix(
                {{{0.7, 0, 0, 0, brighter}, {0, 0.7, 0, 0, brighter}, {0, 0, 0.7, 0, brighter}, {0, 0, 0, 1, 0}}})};
}

std::vector<CAFilter> GlassinessInfo::frostedFilters(double opacity) const {
    return {CAFilter::gaussianBlur(materialValue * 30), CAFilter::colorOpacity(opacity)};
}

void GlassinessInfo::fields(Coder& c) {
    // Old projects name one of the system's styles and a radius.
    constexpr int systemThickMaterialLight = 14;
    std::optional<int> style;
    std::optional<double> radius;
    if (c.isReading()) {
        c.lenient("style", style);
        c.lenient("radius", radius);
    }
    const bool wasLight = style == systemThickMaterialLight;
    c.lenient("materialType", materialType, wasLight ? MaterialType::materialLight : MaterialType::materialDark);
    c.lenient("materialValue", materialValue, radius.value_or(0.5));
    c.lenient("materialTintColor", materialTintColor, GlassinessInfo().materialTintColor);
}
