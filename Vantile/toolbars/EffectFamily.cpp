#include "Vantile/toolbars/EffectFamily.h"

#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/toolbars/base/ToolbarItems.h"

namespace {

template <class Info, class Types>
std::vector<Ref<FilterBasicInfo>> presets(const Types& types) {
    std::vector<Ref<FilterBasicInfo>> all;
    for (const auto type : types)
        all.push_back(make<Info>(type));
    return all;
}

std::vector<Ref<FilterBasicInfo>> blendModes() {
    using enum CompositionFilterInfo::CompositionType;
    return presets<CompositionFilterInfo>(
        std::array{none, multiplyBlendMode, screenBlendMode, overlayBlendMode, softLightBlendMode, lightenBlendMode,
                   darkenBlendMode, colorBurnBlendMode, colorDodgeBlendMode, differenceBlendMode, exclusionBlendMode,
                   hardLightBlendMode, divideBlendMode, hueBlendMode, linearBurnBlendMode, linearDodgeBlendMode,
                   linearLightBlendMode, luminosityBlendMode});
}

Ref<BlurInfo> chosen(const BlurInfo& effect, double value) {
    return make<BlurInfo>(effect.blurType, value);
}
Ref<NoiseInfo> chosen(const NoiseInfo& effect, double value) {
    return make<NoiseInfo>(effect.noiseType, value);
}
Ref<FilterInfo> chosen(const FilterInfo& effect, double value) {
    return make<FilterInfo>(effect.filterType, value);
}
Ref<CompositionFilterInfo> chosen(const CompositionFilterInfo& effect, double) {
    return make<CompositionFilterInfo>(effect.compositionType);
}

// Calls the function with the setting that holds the effect.
template <class Settings, class Use>
auto use(Settings& settings, EffectFamily family, Use use) {
    switch (family) {
    case EffectFamily::blur:
        return use(settings.blurInfo);
    case EffectFamily::noise:
        return use(settings.noiseInfo);
    case EffectFamily::filter:
        return use(settings.filterInfo);
    case EffectFamily::compositionFilter:
        break;
    }
    return use(settings.compositionFilter);
}

} // namespace

std::optional<EffectFamily> effectFamily(std::optional<ToolbarItems> panel) {
    if (panel == ToolbarItems::blur) return EffectFamily::blur;
    if (panel == ToolbarItems::noise) return EffectFamily::noise;
    if (panel == ToolbarItems::filter) return EffectFamily::filter;
    if (panel == ToolbarItems::compositionFilter) return EffectFamily::compositionFilter;
    return std::nullopt;
}

std::vector<Ref<FilterBasicInfo>> offeredEffects(EffectFamily family) {
    switch (family) {
    case EffectFamily::blur:
        return presets<BlurInfo>(BlurInfo::offeredTypes);
    case EffectFamily::noise:
        return presets<NoiseInfo>(allCases(NoiseInfo::NoiseType()));
    case EffectFamily::filter:
        return presets<FilterInfo>(allCases(FilterInfo::FilterType()));
    case EffectFamily::compositionFilter:
        break;
    }
    return blendModes();
}

Ref<FilterBasicInfo> currentEffect(const ItemAdditionalInfo& settings, EffectFamily family) {
    return use(settings, family, [](const auto& setting) { return Ref<FilterBasicInfo>(setting.get()); });
}

Token followEffect(const ItemAdditionalInfo& settings, EffectFamily family,
                   std::function<void(const Ref<FilterBasicInfo>&)> changed) {
    return use(settings, family, [&]<class Info>(const Published<Ref<Info>>& setting) {
        return setting.sink([changed = std::move(changed)](const Ref<Info>& effect) { changed(effect); });
    });
}

void setEffect(ItemAdditionalInfo& settings, const FilterBasicInfo& effect, EffectFamily family, double value) {
    use(settings, family,
        [&]<class Info>(Published<Ref<Info>>& setting) { setting = chosen(static_cast<const Info&>(effect), value); });
}
