#include "Vantile/toolbars/EditToolbarController.h"

#include "PellamComponents/BigSlider.h"
#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/NoiseInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/PreviewContentView.h"
#include "Vantile/stickers/StickersView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/toolbars/AlphaView.h"
#include "Vantile/toolbars/CornersView.h"
#include "Vantile/toolbars/FilterView.h"
#include "Vantile/toolbars/OutlineView.h"
#include "Vantile/toolbars/ShadowView.h"
#include "platform/foundation/Analytics.h"
#include "platform/graphics/UIImage.h"

#include <QUuid>

namespace {

using enum ToolbarItems;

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

// The effect as a person has left it.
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

} // namespace

EditToolbarController::EditToolbarController(const Ref<PreviewView>& previewView, ToolbarItems item,
                                             const Ref<EditorModel>& page)
    : BaseEditToolbarController(previewView, item)
    , page(page) {}

EditToolbarController::~EditToolbarController() = default;

Ref<ItemAdditionalInfo> EditToolbarController::itemSettings() const {
    return as<ItemAdditionalInfo>(previewView->additionalInfo());
}

void EditToolbarController::setupControls() {
    if (as<PreviewContentView>(previewView)) {
        setAvailableControls({corners, mask, shadow, outline, alpha, glass, blur, noise, filter, compositionFilter});
    } else {
        setAvailableControls({corners, mask, shadow, alpha});
    }
}

void EditToolbarController::showControl(ToolbarItems item) {
    if (!controlViewsMap.contains(item)) {
        if (const Ref<ToolbarView> panel = makePanel(item)) controlViewsMap[item] = panel;
        bindControlViews();
    }
    BaseEditToolbarController::showControl(item);
    previewView->setShowOutline(item == items || item == fonts || item == stickers || item == photoStickers ||
                                item == symbolSticker);
}

Ref<ToolbarView> EditToolbarController::makePanel(ToolbarItems item) {
    switch (item) {
    case corners:
        return makeCorners();
    case mask:
        return makeMask();
    case shadow:
        return makeShadow();
    case alpha:
        return makeAlpha();
    default:
        break;
    }
    if (!itemSettings()) return nullptr;
    switch (item) {
    case outline:
        return makeOutline();
    case glass:
        return makeGlass();
    case blur:
        return makeEffects(presets<BlurInfo>(BlurInfo::offeredTypes), &ItemAdditionalInfo::blurInfo);
    case noise:
        return makeEffects(presets<NoiseInfo>(allCases(NoiseInfo::NoiseType())), &ItemAdditionalInfo::noiseInfo);
    case filter:
        return makeEffects(presets<FilterInfo>(allCases(FilterInfo::FilterType())), &ItemAdditionalInfo::filterInfo);
    case compositionFilter:
        return makeEffects(blendModes(), &ItemAdditionalInfo::compositionFilter);
    default:
        return nullptr;
    }
}

void EditToolbarController::change(const std::function<void()>& settings) {
    auto& state = previewView->placebleModel->modelChangeState;
    const bool isOpen = state == EditorPreviewModelState::editing;
    if (!isOpen) state = EditorPreviewModelState::editing;
    settings();
    if (!isOpen) state = EditorPreviewModelState::finished;
}

Ref<ToolbarView> EditToolbarController::makeCorners() {
    const auto panel = make<CornersView>();
    const Ref<BaseAdditionalInfo> settings = previewView->additionalInfo();
    panel->setRadius(settings->cornerRadius);
    panel->radiusChanged = [settings](double radius) { settings->cornerRadius = radius; };
    return panel;
}

Ref<ToolbarView> EditToolbarController::makeAlpha() {
    const auto panel = make<AlphaView>();
    const Ref<BaseAdditionalInfo> settings = previewView->additionalInfo();
    panel->alphaSlider->value = settings->alpha.get();
    panel->alphaChanged = [settings](double alpha) { settings->alpha = alpha; };
    return panel;
}

Ref<ToolbarView> EditToolbarController::makeShadow() {
    const auto panel = make<ShadowView>();
    const Ref<BaseAdditionalInfo> settings = previewView->additionalInfo();
    panel->show(settings->shadowColor->color, settings->shadowOpacity, settings->shadowRadius, settings->shadowEnabled);
    panel->shadowChanged = weakly(
        this, [settings](EditToolbarController& self, const UIColor& color, double opacity, double radius, bool isOn) {
            const auto write = [&](auto& look) {
                look.shadowEnabled = isOn;
                look.shadowOpacity = double(float(opacity));
                look.shadowColor = Gradient(color);
                look.shadowRadius = radius;
            };
            self.change([&] {
                write(*settings);
                const Ref<ItemAdditionalInfo> item = self.itemSettings();
                if (item && item->subtitles.get()) write(*item->subtitles.get()->style.get());
            });
        });
    return panel;
}

Ref<ToolbarView> EditToolbarController::makeOutline() {
    const auto panel = make<OutlineView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    panel->show(settings->outlineEnabled ? std::optional(settings->outlineColor->color) : std::nullopt,
                settings->outlineSize);
    panel->outlineChanged =
        weakly(this, [settings](EditToolbarController& self, const UIColor& color, double size, bool isOn) {
            self.change([&] {
                settings->outlineEnabled = isOn;
                settings->outlineColor = Gradient(color);
                settings->outlineSize = size;
            });
        });
    return panel;
}

Ref<UIImage> EditToolbarController::sample() const {
    const Ref<EditorPreviewModel> element = model();
    return element ? element->thumbnailImage() : nullptr;
}

template <class Info>
Ref<ToolbarView> EditToolbarController::makeEffects(std::vector<Ref<FilterBasicInfo>> offered,
                                                    Published<Ref<Info>> ItemAdditionalInfo::* setting) {
    const auto panel = make<FilterView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    panel->setFilters(std::move(offered), sample());
    panel->setCurrentFilter(((*settings).*setting).get());
    panel->filterChanged = [settings, setting](const Ref<FilterBasicInfo>& effect, double value, const auto&) {
        (*settings).*setting = chosen(*as<Info>(effect), value);
    };
    return panel;
}

Ref<ToolbarView> EditToolbarController::makeGlass() {
    using Material = GlassinessInfo::MaterialType;
    const auto panel = make<FilterView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    const Ref<EditorModel> edited = page.lock();
    std::vector<Ref<FilterBasicInfo>> offered;
    for (const Material material : allCases(Material())) {
        if (material == Material::materialClearGlass && edited && edited->videoAsset.get()) continue;
        offered.push_back(make<GlassinessInfo>(material));
    }
    panel->setFilters(std::move(offered), sample());
    panel->setCurrentFilter(settings->glassinessInfo.get());
    panel->filterChanged = [settings](const Ref<FilterBasicInfo>& effect, double value,
                                      const std::optional<UIColor>& color) {
        const auto glass = make<GlassinessInfo>(as<GlassinessInfo>(effect)->materialType, value,
                                                Gradient(color.value_or(UIColor::clear())));
        settings->glassinessInfo = glass;
        if (settings->subtitles.get()) settings->subtitles.get()->style.get()->glassinessInfo = copied(glass);
    };
    return panel;
}

Ref<ToolbarView> EditToolbarController::makeMask() {
    const auto panel = make<StickersView>(false);
    const Ref<BaseAdditionalInfo> settings = previewView->additionalInfo();
    panel->showEmptySticker = true;
    panel->setSticker(settings->mask.get());
    panel->setMaskIsInverted(settings->maskIsInverted);
    panel->maskStatusChanged = [settings](bool isInverted) { settings->maskIsInverted = isInverted; };
    panel->stickerChanged = weakly(this, [](EditToolbarController& self, const Ref<StickerModel>& sticker) {
        self.setMask(sticker ? make<Sticker>(sticker) : nullptr);
    });
    panel->imageChanged =
        weakly(this, [](EditToolbarController& self, const PhotoStickerURL& photo) { self.setMask(photo); });
    panel->symbolChanged =
        weakly(this, [](EditToolbarController& self, const SymbolStickerURL& symbol) { self.setMask(symbol); });
    panel->itemsView->searchActivated = weakly(this, [](EditToolbarController& self, bool isActive) {
        reportEvent(QStringLiteral("Search"), {{"Used", QStringLiteral("Masks")}});
        const auto sheet = self.presentingViewController() ? self.sheetPresentationController() : nullptr;
        if (isActive && sheet)
            sheet->animateChanges(
                [&] { sheet->setSelectedDetentIdentifier(UISheetPresentationController::Detent::large().identifier); });
    });
    return panel;
}

void EditToolbarController::setMask(const Ref<Sticker>& mask) {
    const Ref<BaseAdditionalInfo> settings = previewView->additionalInfo();
    change([&] {
        settings->mask = mask;
        settings->maskIsEnabled = mask != nullptr;
        settings->maskIsHidden = false;
        // Another sticker comes to where the last one was.
        if (!mask) settings->maskTransform = CATransform3D();
    });
}

void EditToolbarController::setMask(const StickerURL& picture) {
    const auto* photo = dynamic_cast<const PhotoStickerURL*>(&picture);
    const auto* symbol = dynamic_cast<const SymbolStickerURL*>(&picture);
    const QString kind = photo ? QStringLiteral("photoSticker") : QStringLiteral("symbolSticker");
    const Ref<UIImage> image = UIImage::fromFile(picture.url.toLocalFile());
    if (!image) return;
    const Ref<EditorPreviewModel> element = model();
    const auto mask = make<Sticker>(make<StickerModel>(kind, kind),
                                    QUuid::createUuid().toString(QUuid::WithoutBraces) + QStringLiteral(".webp"),
                                    std::nullopt, 1000.0F, 1.0, element ? element->item->projectURL : std::nullopt);
    if (photo) mask->assetID = photo->assetID;
    if (symbol) mask->symbolID = symbol->symbolID;
    mask->replaceImage(picture.url, aspectRatio(image), false);
    setMask(mask);
    previewView->additionalInfo()->maskIsInverted = false;
}
