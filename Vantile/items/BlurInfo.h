#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "platform/foundation/RawValue.h"

class Coder;

// A blur with a strength of 0…1, which grows with the picture.
class BlurInfo : public FilterBasicInfo {
public:
    // Disc, maskedVariable and zoom stand in old projects only and change nothing.
    enum class BlurType : int { none, gaussian, disc, bokeh, motion, maskedVariable, zoom, box, bokeh2 };
    friend constexpr auto allCases(BlurType) {
        using enum BlurType;
        return std::array{none, gaussian, disc, bokeh, motion, maskedVariable, zoom, box, bokeh2};
    }
    // In the order of the toolbar.
    static constexpr std::array offeredTypes{BlurType::none,  BlurType::gaussian, BlurType::bokeh2,
                                             BlurType::bokeh, BlurType::motion,   BlurType::box};

    explicit BlurInfo(BlurType blurType = BlurType::none, double blurValue = 0.5)
        : blurType(blurType)
        , blurValue(blurValue) {}

    BlurType blurType;
    double blurValue;

    std::optional<int> kind() const override { return int(blurType); }
    Ref<FilterBasicInfo> copy() const override;
    QString tipText() const override;
    bool isActive() const override { return blurType != BlurType::none; }
    bool showsValue() const override { return isActive(); }
    double value() const override { return blurValue; }
    Ref<CIImage> apply(const Ref<CIImage>& image, bool unclamped = false, double fineness = 1) const override;

    void fields(Coder& c);
};
