#include "Vantile/items/FilterInfo.h"

#include "platform/filters/ColorFilters.h"
#include "platform/filters/DetailFilters.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"

namespace {

Ref<CIImage> filtered(FilterInfo::FilterType type, const Ref<CIImage>& image, double value) {
    constexpr double glowRadius = 10;
    switch (type) {
        using enum FilterInfo::FilterType;
    case none:
        return image;
    case photoEffectNoir:
        return filters::photoEffect(image, filters::PhotoEffect::noir);
    case vignette:
        return filters::vignette(image, value + 10, value);
    case sharpenLuminance:
        return filters::sharpenLuminance(image, value);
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
        return filters::edges(image, value);
    }
    return image;
}

constexpr std::array tipKeys{"viewer.tip_none",
                             "viewer.tip_filter_photoEffectNoir",
                             "viewer.tip_filter_vignette",
                             "viewer.tip_filter_sharpenLuminance",
                             "viewer.tip_filter_sepia",
                             "viewer.tip_filter_bloom",
                             "viewer.tip_filter_gloom",
                             "viewer.tip_filter_vibrance",
                             "viewer.tip_filter_photoEffectTransfer",
                             "viewer.tip_filter_photoEffectInstant",
                             "viewer.tip_filter_photoEffectMono",
                             "viewer.tip_filter_photoEffectProcess",
                             "viewer.tip_filter_photoPoster",
                             "viewer.tip_filter_edges"};

} // namespace

Ref<FilterBasicInfo> FilterInfo::copy() const {
    return make<FilterInfo>(filterType, filterValue);
}

QString FilterInfo::tipText() const {
    return localized(QString::fromLatin1(tipKeys.at(std::size_t(filterType))));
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

Ref<CIImage> FilterInfo::apply(const Ref<CIImage>& image, bool /*unclamped*/) const {
    if (filterType == FilterType::none) return image;
    return filtered(filterType, image, filterValue)->cropped(image->extent());
}

void FilterInfo::fields(Coder& c) {
    c.required("filterType", filterType);
    c.required("filterValue", filterValue);
}
