/*
 * Translates blend modes into those an element can have, and makes the sample pictures and tips
 * for them. The text of a mode is the root of both: `filterName` builds the name of a Core Image
 * filter from it, `tipText` the key of a translation. `apply` asks `hasSample` first and then
 * mixes two fixed pictures, so the image it gets matters only when there is no sample.
 */
#include "Vantile/items/CompositionFilterInfo.h"

#include "platform/filters/CIFilter.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

// A mode that is not listed counts as having a sample, so a new one either has a Core Image filter
// of its name or must be added here.
bool hasSample(CompositionFilterInfo::CompositionType type) {
    switch (type) {
        using enum CompositionFilterInfo::CompositionType;
    case none:
    case additionCompositing:
    case colorBlendMode:
    case minimumCompositing:
    case maximumCompositing:
    case multiplyCompositing:
    case pinLightBlendMode:
    case saturationBlendMode:
    case sourceAtopCompositing:
    case sourceInCompositing:
    case sourceOutCompositing:
    case sourceOverCompositing:
    case subtractBlendMode:
    case vividLightBlendMode:
        return false;
    default:
        return true;
    }
}

// "colorBurnBlendMode" → "CIColorBurnBlendMode"
QString filterName(CompositionFilterInfo::CompositionType type) {
    // Only the first letter changes, so the texts must be spelt like the filters. None of them may
    // be empty, as `front` needs a letter.
    QString name = rawValue(type);
    name.front() = name.front().toUpper();
    return u"CI"_s + name;
}

Ref<CIImage> samplePicture(const char* name) {
    return make<CIImage>(UIImage::named(QString::fromLatin1(name))->cgImage());
}

} // namespace

// An empty result differs from `none`: `none` stands for normal mixing, empty for a mode that
// cannot be expressed here.
std::optional<CompositionFilterInfo::CompositionType> CompositionFilterInfo::from(CGBlendMode blendMode) {
    switch (blendMode) {
        using enum CompositionType;
    case CGBlendMode::normal:
        return none;
    case CGBlendMode::multiply:
        return multiplyBlendMode;
    case CGBlendMode::screen:
        return screenBlendMode;
    case CGBlendMode::overlay:
        return overlayBlendMode;
    case CGBlendMode::darken:
        return darkenBlendMode;
    case CGBlendMode::lighten:
        return lightenBlendMode;
    case CGBlendMode::colorDodge:
        return colorDodgeBlendMode;
    case CGBlendMode::colorBurn:
        return colorBurnBlendMode;
    case CGBlendMode::softLight:
        return softLightBlendMode;
    case CGBlendMode::hardLight:
        return hardLightBlendMode;
    case CGBlendMode::difference:
        return differenceBlendMode;
    case CGBlendMode::exclusion:
        return exclusionBlendMode;
    case CGBlendMode::hue:
        return hueBlendMode;
    case CGBlendMode::saturation:
        return saturationBlendMode;
    case CGBlendMode::color:
        return colorBlendMode;
    case CGBlendMode::luminosity:
        return luminosityBlendMode;
    case CGBlendMode::sourceIn:
        return sourceInCompositing;
    case CGBlendMode::sourceOut:
        return sourceOutCompositing;
    case CGBlendMode::sourceAtop:
        return sourceAtopCompositing;
    // This and the next one have no namesake among the types and become minimum and maximum.
    case CGBlendMode::plusDarker:
        return minimumCompositing;
    case CGBlendMode::plusLighter:
        return maximumCompositing;
    default:
        return std::nullopt;
    }
}

Ref<FilterBasicInfo> CompositionFilterInfo::copy() const {
    return make<CompositionFilterInfo>(*this);
}

QString CompositionFilterInfo::tipText() const {
    return localized(u"viewer.composition_"_s + rawValue(compositionType));
}

Ref<CIImage> CompositionFilterInfo::apply(const Ref<CIImage>& image, bool /*unclamped*/, double /*fineness*/) const {
    if (!hasSample(compositionType)) return image;
    const auto overlay = samplePicture("blendmodeOverlay2");
    // The overlay lies on top, the other picture is the ground. Swapped, modes that treat the two
    // differently, such as colour burn, would show another result.
    const auto mixed =
        CIFilter(filterName(compositionType),
                 {{u"inputImage"_s, overlay}, {u"inputBackgroundImage"_s, samplePicture("blendmodeImage")}})
            .outputImage();
    // Null if the filter gives nothing. The cut keeps the sample at the overlay's size, whatever
    // the size of the ground.
    return mixed ? mixed->cropped(overlay->extent()) : nullptr;
}

void CompositionFilterInfo::fields(Coder& c) {
    c.required("compositionType", compositionType);
}
