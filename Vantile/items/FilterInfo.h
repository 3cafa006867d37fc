#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "platform/foundation/RawValue.h"

class Coder;

// A colour filter with one strength, 0…1.
class FilterInfo : public FilterBasicInfo {
public:
    enum class FilterType : int {
        none,
        photoEffectNoir,
        vignette,
        sharpenLuminance,
        sepia,
        bloom,
        gloom,
        vibrance,
        photoEffectTransfer,
        photoEffectInstant,
        photoEffectMono,
        photoEffectProcess,
        photoPoster,
        edges,
    };
    // Also the order of the toolbar.
    friend constexpr auto allCases(FilterType) {
        using enum FilterType;
        return std::array{none,
                          photoEffectNoir,
                          vignette,
                          sharpenLuminance,
                          sepia,
                          bloom,
                          gloom,
                          vibrance,
                          photoEffectTransfer,
                          photoEffectInstant,
                          photoEffectMono,
                          photoEffectProcess,
                          photoPoster,
                          edges};
    }

    explicit FilterInfo(FilterType filterType = FilterType::none, double filterValue = 0.5)
        : filterType(filterType)
        , filterValue(filterValue) {}

    FilterType filterType;
    double filterValue;

    std::optional<int> kind() const override { return int(filterType); }
    Ref<FilterBasicInfo> copy() const override;
    QString tipText() const override;
    bool isActive() const override { return filterType != FilterType::none; }
    bool showsValue() const override;
    double value() const override { return filterValue; }
    Ref<CIImage> apply(const Ref<CIImage>& image, bool unclamped = false, double fineness = 1) const override;

    void fields(Coder& c);
};
