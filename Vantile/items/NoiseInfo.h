#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "platform/foundation/RawValue.h"

class Coder;

// Breaks a picture up into dots, tiles or splinters, or gives it the grain of a film. The strength is 0…1.
class NoiseInfo : public FilterBasicInfo {
public:
    enum class NoiseType : int { none, dither, pixellate, hexagonPixellate, crystallize, noise };
    friend constexpr auto allCases(NoiseType) {
        using enum NoiseType;
        return std::array{none, dither, pixellate, hexagonPixellate, crystallize, noise};
    }

    explicit NoiseInfo(NoiseType noiseType = NoiseType::none, double noiseValue = 0.5)
        : noiseType(noiseType)
        , noiseValue(noiseValue) {}

    NoiseType noiseType;
    double noiseValue;

    std::optional<int> kind() const override { return int(noiseType); }
    Ref<FilterBasicInfo> copy() const override;
    QString tipText() const override;
    bool isActive() const override { return noiseType != NoiseType::none; }
    bool showsValue() const override { return isActive(); }
    double value() const override { return noiseValue; }
    Ref<CIImage> apply(const Ref<CIImage>& image, bool unclamped = false, double fineness = 1) const override;

    void fields(Coder& c);
};
