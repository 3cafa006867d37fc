#include "Vantile/items/NoiseInfo.h"

#include "Vantile/items/FilterStrength.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/Compositing.h"
#include "platform/filters/Generators.h"
#include "platform/filters/Mosaics.h"
#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"

namespace {

using enum NoiseInfo::NoiseType;

constexpr CaseTable<NoiseInfo::NoiseType, const char*> tipKeys{{none, "viewer.tip_none"},
                                                               {dither, "viewer.tip_noise_dither"},
                                                               {pixellate, "viewer.tip_noise_pixellate"},
                                                               {hexagonPixellate, "viewer.tip_noise_hexagonPixellate"},
                                                               {crystallize, "viewer.tip_noise_crystallize"},
                                                               {noise, "viewer.tip_noise_noise"}};

// Faint specks over the whole picture and a few long dark scratches.
Ref<CIImage> grain(const Ref<CIImage>& image, double strength, double fineness) {
    using filters::ColorMatrix;
    const auto generated = filters::randomGenerator();
    const auto random = fineness > 1 ? generated->transformed(CGAffineTransform::scale(fineness, fineness)) : generated;

    const ColorMatrix::Vector green{0, 1, 0, 0};
    const auto specks = filters::colorMatrix(
        random, {.red = green, .green = green, .blue = green, .alpha = {0, float(strength / 100), 0, 0}});
    const auto speckled = filters::blended(CGBlendMode::sourceAtop, specks, image);

    const auto streaks = random->transformed(CGAffineTransform::scale(1.5, 25));
    const auto scratches = filters::minimumComponent(filters::colorMatrix(
        streaks, {.red = {4, 0, 0, 0}, .green = {}, .blue = {}, .alpha = {}, .bias = {0, 1, 1, 1}}));
    // Where the picture is clear, scratches would show by themselves: they lie on its colours alone.
    const auto colors = filters::colorMatrix(speckled, {.alpha = {}, .bias = {0, 0, 0, 1}});
    return filters::blended(CGBlendMode::sourceIn, filters::blended(CGBlendMode::multiply, scratches, colors), image);
}

Ref<CIImage> withNoise(NoiseInfo::NoiseType type, const Ref<CIImage>& image, double strength, double fineness) {
    const CGRect& extent = image->extent();
    const CGPoint center{extent.width() / 2, extent.height() / 2};
    const double size = strengthInPoints(strength, extent);
    switch (type) {
        using enum NoiseInfo::NoiseType;
    case none:
        break;
    case dither:
        return filters::dither(image, strength, fineness);
    case pixellate:
        return filters::pixellate(image, center, size);
    case hexagonPixellate:
        return filters::hexagonalPixellate(image, center, size);
    case crystallize:
        return size < 0.05 ? image : filters::crystallize(image, center, size);
    case noise:
        return grain(image, strength, fineness);
    }
    return image;
}

} // namespace

Ref<FilterBasicInfo> NoiseInfo::copy() const {
    return make<NoiseInfo>(*this);
}

QString NoiseInfo::tipText() const {
    return localized(QString::fromLatin1(tipKeys[noiseType]));
}

Ref<CIImage> NoiseInfo::apply(const Ref<CIImage>& image, bool /*unclamped*/, double fineness) const {
    const auto result = withNoise(noiseType, image, noiseValue, fineness);
    return result == image ? image : result->cropped(image->extent());
}

void NoiseInfo::fields(Coder& c) {
    c.required("noiseType", noiseType);
    c.required("noiseValue", noiseValue);
}
