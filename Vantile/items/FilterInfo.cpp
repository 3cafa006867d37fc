#include "Vantile/items/FilterInfo.h"

#include "platform/filters/Blurs.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/DetailFilters.h"
#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"

namespace {

Ref<CIImage> filtered(FilterInfo::FilterType type, const Ref<CIImage>& image, double value, double fineness) {
    const double glowRadius = 10 * fineness;
    switch (type) {
        using enum FilterInfo::FilterType;
    case none:
        return image;
    case photoEffectNoir:
        return filters::photoEffect(image, filters::PhotoEffect::noir);
    case vignette:
        return filters::vignette(image, value + 10, value);
    case sharpenLuminance:
        return filters::sharpenLuminance(image, value, fineness);
    case sepia:
        return filters::sepiaTone(image, value);
    case bloom:
        return filters::bloom(image, glowRadius, value);
    case gloom:
        return filters::gloom(image, glowRadius, value);
    case vibrance:
        return filters::vibrance(image, value);
    case photoEffectTransfer:
        return filters::photoEffect(image, filters::PhotoEffect::transfer);
    case photoEffectInstant:
        return filters::photoEffect(image, filters::PhotoEffect::instant);
    case photoEffectMono:
        return filters::photoEffect(image, filters::PhotoEffect::mono);
    case photoEffectProcess:
        return filters::photoEffect(image, filters::PhotoEffect::process);
    case photoPoster:
        return filters::colorPosterize(image, value * 40);
    case edges:
        return fineness > 1
                   ? filters::edges(filters::boxBlur(image->clampedToExtent(), fineness)->cropped(image->extent()),
                                    value * fineness)
                   : filters::edges(image, value);
    }
    return image;
}

using enum FilterInfo::FilterType;

constexpr CaseTable<FilterInfo::FilterType, const char*> tipKeys{
    {none, "viewer.tip_none"},
    {photoEffectNoir, "viewer.tip_filter_photoEffectNoir"},
    {vignette, "viewer.tip_filter_vignette"},
    {sharpenLuminance, "viewer.tip_filter_sharpenLuminance"},
    {sepia, "viewer.tip_filter_sepia"},
    {bloom, "viewer.tip_filter_bloom"},
    {gloom, "viewer.tip_filter_gloom"},
    {vibrance, "viewer.tip_filter_vibrance"},
    {photoEffectTransfer, "viewer.tip_filter_photoEffectTransfer"},
    {photoEffectInstant, "viewer.tip_filter_photoEffectInstant"},
    {photoEffectMono, "viewer.tip_filter_photoEffectMono"},
    {photoEffectProcess, "viewer.tip_filter_photoEffectProcess"},
    {photoPoster, "viewer.tip_filter_photoPoster"},
    {edges, "viewer.tip_filter_edges"}};

} // namespace

Ref<FilterBasicInfo> FilterInfo::copy() const {
    return make<FilterInfo>(*this);
}

QString FilterInfo::tipText() const {
    return localized(QString::fromLatin1(tipKeys[filterType]));
}

bool FilterInfo::showsValue() const {
    switch (filterType) {
        using enum FilterType;
    case none:
    case photoEffectNoir:
    case photoEffectTransfer:
    case photoEffectInstant:
    case photoEffectMono:
    case photoEffectProcess:
        return false;
    default:
        return true;
    }
}

Ref<CIImage> FilterInfo::apply(const Ref<CIImage>& image, bool /*unclamped*/, double fineness) const {
    if (filterType == FilterType::none) return image;
    return filtered(filterType, image, filterValue, fineness)->cropped(image->extent());
}

void FilterInfo::fields(Coder& c) {
    c.required("filterType", filterType);
    c.required("filterValue", filterValue);
}
