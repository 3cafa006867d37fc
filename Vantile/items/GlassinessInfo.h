#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "gradients/Gradient.h"
#include "platform/foundation/RawValue.h"

class Coder;
struct CAFilter;

// A pane of glass in the shape of the element: what lies behind it is seen blurred and changed.
class GlassinessInfo : public FilterBasicInfo {
public:
    enum class MaterialType : int {
        none = 0,
        materialLight = 1,
        materialDark = 2,
        materialClearGlass = 3,
        materialMonochrome = 10,
        materialFrostedBlur = 14,
        materialGlassBlur = 15,
        materialWarmGlassBlurFilter = 16,
        materialInvertedGlassBlurFilter = 17,
    };
    friend constexpr auto allCases(MaterialType) {
        using enum MaterialType;
        return std::array{none,
                          materialLight,
                          materialDark,
                          materialClearGlass,
                          materialMonochrome,
                          materialFrostedBlur,
                          materialGlassBlur,
                          materialWarmGlassBlurFilter,
                          materialInvertedGlassBlurFilter};
    }

    // Without a value, the middle of the material's range.
    explicit GlassinessInfo(MaterialType materialType = MaterialType::none, std::optional<double> materialValue = {},
                            const Gradient& tintColor = Gradient(UIColor::black().withAlphaComponent(0.5)));

    MaterialType materialType;
    double materialValue;
    Gradient materialTintColor;

    std::optional<int> kind() const override { return int(materialType); }
    bool isEqual(const FilterBasicInfo& other) const override;
    Ref<FilterBasicInfo> copy() const override;
    QString tipText() const override;
    bool isActive() const override { return materialType != MaterialType::none && materialValue > 0; }
    bool showsValue() const override { return materialType != MaterialType::none; }
    double value() const override { return materialValue; }
    double maximumValue() const override;
    std::vector<double> stepValues() const override;
    bool usesStepValues() const override { return materialType == MaterialType::materialClearGlass; }
    UIColor previewColor() const override { return materialTintColor.color; }

    // For the backdrop layer behind the element, by its material. Clear glass has none: it is the view that draws it.
    std::vector<CAFilter> backdropFilters() const;

    std::vector<CAFilter> glassBlurFilters() const;
    std::vector<CAFilter> invertedGlassFilters() const;
    std::vector<CAFilter> warmGlassFilters() const;
    std::vector<CAFilter> monochromeFilters() const;
    std::vector<CAFilter> materialFilters(double factor) const;
    std::vector<CAFilter> frostedFilters(double opacity) const;

    void fields(Coder& c);
};
