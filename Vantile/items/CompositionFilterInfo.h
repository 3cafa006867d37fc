/*
 * Holds one blend mode as an effect without a strength. The mode is the only state: kind,
 * activity, tip and sample are all derived from it at each call, so it may be changed in place.
 * `from` leads from a drawing mode to a type, which the constructor then takes.
 */
#pragma once

#include "Vantile/items/FilterBasicInfo.h"
#include "platform/foundation/RawValue.h"
#include "platform/graphics/CGBlendMode.h"

class Coder;

// How an element mixes with what lies below it.
class CompositionFilterInfo : public FilterBasicInfo {
public:
    // The names of all but the first are those of a layer's `compositingFilter`, too.
    enum class CompositionType : int {
        // Number 0 and the default; the one type for which `isActive` is false.
        none,
        additionCompositing,
        colorBlendMode,
        colorBurnBlendMode,
        colorDodgeBlendMode,
        darkenBlendMode,
        differenceBlendMode,
        divideBlendMode,
        exclusionBlendMode,
        hardLightBlendMode,
        hueBlendMode,
        lightenBlendMode,
        linearBurnBlendMode,
        linearDodgeBlendMode,
        linearLightBlendMode,
        luminosityBlendMode,
        // Minimum stands before maximum, against the alphabet, and the texts below do the same.
        minimumCompositing,
        maximumCompositing,
        // `from` gives this one for multiply. The compositing variant after it has no sample.
        multiplyBlendMode,
        multiplyCompositing,
        overlayBlendMode,
        pinLightBlendMode,
        saturationBlendMode,
        screenBlendMode,
        softLightBlendMode,
        sourceAtopCompositing,
        sourceInCompositing,
        sourceOutCompositing,
        sourceOverCompositing,
        subtractBlendMode,
        vividLightBlendMode,
    };
    // The texts stand in the order of the enumerators: colorBurnBlendMode is number 3 and has
    // index 3 here. A new mode must go to the same place in both lists. The texts also serve as
    // parts of filter names and translation keys, so changing one changes those, too.
    friend constexpr auto rawTexts(CompositionType) {
        return std::array{"none",
                          "additionCompositing",
                          "colorBlendMode",
                          "colorBurnBlendMode",
                          "colorDodgeBlendMode",
                          "darkenBlendMode",
                          "differenceBlendMode",
                          "divideBlendMode",
                          "exclusionBlendMode",
                          "hardLightBlendMode",
                          "hueBlendMode",
                          "lightenBlendMode",
                          "linearBurnBlendMode",
                          "linearDodgeBlendMode",
                          "linearLightBlendMode",
                          "luminosityBlendMode",
                          "minimumCompositing",
                          "maximumCompositing",
                          "multiplyBlendMode",
                          "multiplyCompositing",
                          "overlayBlendMode",
                          "pinLightBlendMode",
                          "saturationBlendMode",
                          "screenBlendMode",
                          "softLightBlendMode",
                          "sourceAtopCompositing",
                          "sourceInCompositing",
                          "sourceOutCompositing",
                          "sourceOverCompositing",
                          "subtractBlendMode",
                          "vividLightBlendMode"};
    }
    // Nothing for modes that a layer does not have.
    static std::optional<CompositionType> from(CGBlendMode blendMode);

    // Explicit, so that a bare type does not turn into an effect unnoticed.
    explicit CompositionFilterInfo(CompositionType compositionType = CompositionType::none)
        : compositionType(compositionType) {}

    CompositionType compositionType;

    // `none` gives 0, which is still a kind: two effects without a mode are of the same kind.
    std::optional<int> kind() const override { return int(compositionType); }
    Ref<FilterBasicInfo> copy() const override;
    QString tipText() const override;
    bool isActive() const override { return compositionType != CompositionType::none; }
    // There is no strength to set. `value` stays the 0 of the base class, so two of these are
    // equal as soon as their modes are.
    bool showsValue() const override { return false; }
    // A sample for the picker: always the same two pictures, mixed. Modes without one give the image back.
    Ref<CIImage> apply(const Ref<CIImage>& image, bool unclamped = false, double fineness = 1) const override;

    void fields(Coder& c);
};
