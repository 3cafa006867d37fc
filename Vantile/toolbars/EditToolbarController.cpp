/*
 * Builds the panels with which a person changes the look of an element or a group, and writes the
 * choices back into its settings. `controlsOf` picks the tools by the kind of item. `preparePanel`
 * gets a panel from `makePanel` and keeps it in `controlViewsMap` until `forgetPanel` or
 * `reloadPanels` drops it. A panel is filled when it is made and answers through callbacks,
 * several of which write inside `change` to form one undo step. Shadow and outline sizes are
 * stored multiplied by `lookScale` and divided by it for display.
 */
#include "Vantile/toolbars/EditToolbarController.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamComponents/BigSlider.h"
#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/imports/unreadableFile.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/ElementLayers.h"
#include "Vantile/rendering/PreviewCalligraphyTextView.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/stickers/StickersView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/toolbars/AlphaView.h"
#include "Vantile/toolbars/AnimationsView.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "Vantile/toolbars/CornersView.h"
#include "Vantile/toolbars/EffectFamily.h"
#include "Vantile/toolbars/FilterView.h"
#include "Vantile/toolbars/GIFAnimationView.h"
#include "Vantile/toolbars/OutlineView.h"
#include "Vantile/toolbars/ShadowView.h"
#include "Vantile/toolbars/changeInOneStep.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIScreen.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using enum ToolbarItems;

// Of things that an element can show.
bool isList(ToolbarItems panel) {
    // `showControl` keeps the outline of the element visible for these, and `reloadPanels` leaves
    // their panels alone.
    return panel == items || panel == fonts || panel == stickers || panel == photoStickers || panel == symbolSticker;
}

// A photo behind the page may reach beyond it, and nobody would see its corners.
bool fitsPage(const EditorPreviewModel& photo) {
    constexpr double hair = 0.005;
    const CGRect frame = photo.normFrame;
    // The frame is measured in pages, so 1 is the full width or height. A side of 1.004 still
    // counts as fitting, 1.006 does not. Where the photo lies is not looked at.
    return frame.width() < 1 + hair && frame.height() < 1 + hair;
}

// What colours mix with. The picture of a text has its colour already.
Ref<UIImage> untinted(EditorPreviewModel& element) {
    const auto font = as<Font>(element.item.get());
    if (!font) return element.thumbnailImage();
    constexpr double longestSide = 300;
    // A copy, because taking the colour off the item itself would change the text on the page.
    const Ref<Font> plain = font->copy();
    plain->tintColor = std::nullopt;
    // Neither the plate nor the line along which the text runs takes part.
    const Ref<ItemAdditionalInfo> settings = element.additionalInfo->copy(false);
    settings->textBackgroundInfo = TextBackgroundInfo();
    settings->pathInfo = make<PathInfo>();
    const Ref<UIImage> letters = picture(plain, settings, 1)();
    return letters ? shrunk(letters, longestSide) : nullptr;
}

} // namespace

EditToolbarController::EditToolbarController(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo,
                                             const Ref<EditorModel>& page)
    : BaseEditToolbarController(previewView, item)
    , isOverVideo(isOverVideo)
    , page(page) {}

EditToolbarController::~EditToolbarController() = default;

// Null when there is no model. `makePanel` relies on this to turn away tools that need the
// settings of a single item.
Ref<ItemAdditionalInfo> EditToolbarController::itemSettings() const {
    const Ref<EditorPreviewModel> element = model();
    return element ? element->additionalInfo.get() : nullptr;
}

EditorPreviewModel::LookScale EditToolbarController::lookScale() const {
    const Ref<EditorPreviewModel> element = model();
    return element ? element->lookScale() : EditorPreviewModel::LookScale();
}

std::vector<ToolbarItems> EditToolbarController::backdropControls() {
    return {backdrops, color, blur, noise, filter};
}

std::vector<ToolbarItems> EditToolbarController::controls(const PreviewView& view) {
    std::vector<ToolbarItems> all = controlsOf(view);
    // A sheet leaves these to the strip, where the page stays in sight.
    if (UIScreen::main().isWide() && dynamic_cast<const PreviewRenderView*>(&view)) all.push_back(animation);
    return all;
}

std::vector<ToolbarItems> EditToolbarController::controlsOf(const PreviewView& view) {
    const auto* element = dynamic_cast<const PreviewContentView*>(&view);
    // What is no content view gets just the four tools whose panels work on the
    // `BaseAdditionalInfo` of the view and need no item.
    if (!element) return {corners, mask, shadow, alpha};
    const Ref<ItemIdentifiable> item = element->item();
    if (const auto font = as<Font>(item)) {
        // Asked before the font is looked at, so subtitles get this fixed list even if their font
        // is an animated one.
        if (element->model->additionalInfo->subtitles.get())
            return {subtitlesStyle, fonts, effect, alignment, color, glass, corners, mask, shadow, alpha};
        std::vector all{fonts, alignment, color, textPath};
        // Letters that are animated images keep only the four tools above; none of the effects,
        // borders or shadows are offered for them.
        if (!as<AnimatedImageFontModel>(font->font.get()))
            all.insert(all.end(), {textBackground, blur, noise, filter, compositionFilter, outline, glass, corners,
                                   mask, shadow, alpha});
        return all;
    }
    if (const auto sticker = as<Sticker>(item)) {
        std::vector<ToolbarItems> all;
        // A calendar has no list of stickers to swap it for another; the remaining tools are the
        // same as for other stickers.
        if (!element->model->additionalInfo->calendar.get())
            all.push_back(sticker->kind() == StickerKind::symbol  ? symbolSticker
                          : sticker->kind() == StickerKind::photo ? photoStickers
                                                                  : stickers);
        // Animation swaps tools: colour, blur, noise and both filters go, and `gifAnimation`
        // comes. An animated sticker that is neither symbol nor photo thus gets stickers, corners,
        // mask, gifAnimation, shadow, outline, alpha and glass.
        const bool isAnimated = sticker->isAnimated();
        if (!isAnimated) all.push_back(color);
        all.insert(all.end(), {corners, mask});
        if (isAnimated) all.push_back(gifAnimation);
        all.insert(all.end(), {shadow, outline, alpha, glass});
        if (!isAnimated) all.insert(all.end(), {blur, noise, filter, compositionFilter});
        return all;
    }
    if (as<Backdrop>(item)) return backdropControls();
    if (as<ImageItem>(item)) {
        std::vector all{background, blur, noise, filter, compositionFilter};
        // Goes in second place, right after `background`. The answer depends on the present frame,
        // so it can differ once the photo has been resized.
        if (fitsPage(*element->model)) all.insert(all.begin() + 1, corners);
        return all;
    }
    return {corners, mask, shadow, outline, alpha, glass, blur, noise, filter, compositionFilter};
}

// Goes by `controls`, which knows nothing of the page a toolbar was given.
bool EditToolbarController::hasControl(const PreviewView& view, ToolbarItems control) {
    const std::vector<ToolbarItems> all = controls(view);
    return std::ranges::find(all, control) != all.end();
}

void EditToolbarController::didInit() {
    BaseEditToolbarController::didInit();
    preparePanel(currentControl());
}

void EditToolbarController::setupControls() {
    if (page) return setAvailableControls(controls(*previewView));
    // Without a page neither `animation` nor `glass` may appear: the first is missing from
    // `controlsOf` already, the second is taken out here.
    std::vector<ToolbarItems> all = controlsOf(*previewView);
    std::erase(all, glass);
    setAvailableControls(std::move(all));
}

void EditToolbarController::preparePanel(ToolbarItems item) {
    // A panel that exists is kept with its state. To have it filled afresh, it must be dropped
    // from the map first.
    if (controlViewsMap.contains(item)) return;
    const Ref<ToolbarView> panel = makePanel(item);
    // Nothing is stored for a tool without a panel, so `makePanel` is asked again next time.
    if (!panel) return;
    controlViewsMap[item] = panel;
    bindControlViews();
}

void EditToolbarController::showControl(ToolbarItems item) {
    // Their samples show what the element looked like.
    for (const ToolbarItems effect : {blur, noise, filter, compositionFilter}) {
        // The effect being shown is spared, so choosing it again does not rebuild its panel. The
        // others are made with a new sample when they are next opened.
        if (effect != item) forgetPanel(effect);
    }
    // Comes before the base class shows the tool, so that a new panel is in the map by then.
    preparePanel(item);
    BaseEditToolbarController::showControl(item);
    if (!previewView) return;
    // Beside the page, a tool stays open while the element is moved, and the discs at its corners need their line.
    const bool isAboutElement = UIScreen::main().isWide() && item != mask && item != shadow;
    // On a narrow screen only the lists keep the outline. On a wide one every tool does, except
    // `mask` and `shadow`.
    previewView->setShowOutline(isList(item) || isAboutElement);
}

void EditToolbarController::reloadPanels() {
    // Lists to choose from stay where they were scrolled to. That of backdrops follows the page.
    const auto stays = [](ToolbarItems panel) { return isList(panel) || panel == backdrops; };
    const ToolbarItems shown = currentControl();
    const auto panel = [&] {
        const auto found = controlViewsMap.find(shown);
        return found == controlViewsMap.end() ? nullptr : found->second;
    };
    // Held here because the next step drops it from the map, while its shown part is still needed
    // for the panel that replaces it.
    const Ref<ToolbarView> old = panel();
    std::erase_if(controlViewsMap, [&](const auto& each) { return !stays(each.first); });
    // Runs after the erasing, so only panels that stay are left to be marked.
    markChosen();
    if (stays(shown)) return;
    showControl(shown);
    // Brings the person back to the part of the panel they had open. There may have been no panel
    // before, or none may be made now.
    if (const Ref<ToolbarView> made = panel(); old && made) made->showPart(old->shownPart());
}

Ref<ToolbarView> EditToolbarController::makePanel(ToolbarItems item) {
    // These work on what the view itself carries, so they are handled before the check for item
    // settings and serve groups too.
    switch (item) {
    case corners:
        return makeCorners();
    case mask:
        return makeMask();
    case shadow:
        return makeShadow();
    case alpha:
        return makeAlpha();
    case animation:
        return page ? make<AnimationsView>(previewView, page) : nullptr;
    default:
        break;
    }
    // From here on the makers use the settings and the model without checking them. Tools of
    // derived classes end as null here, so those classes must answer for them in their own
    // `makePanel`.
    if (!itemSettings()) return nullptr;
    if (const auto family = effectFamily(item)) return makeEffects(*family);
    switch (item) {
    case color:
        return makeColor();
    case outline:
        return makeOutline();
    case glass:
        return makeGlass();
    default:
        return nullptr;
    }
}

Ref<PreviewCalligraphyTextView> EditToolbarController::textWithSelectedPart() const {
    const auto text = typedText ? typedText() : nullptr;
    // Null also stands for a text without a selection, and callers then act on the whole element.
    return text && text->hasSelectedPart() ? text : nullptr;
}

void EditToolbarController::markTyped() {
    const auto text = typedText ? typedText() : nullptr;
    if (!text) return;
    const auto found = controlViewsMap.find(color);
    // Looks only for a panel that exists. Moving the selection must not build one.
    const auto colors = found == controlViewsMap.end() ? nullptr : as<ColorPickerView>(found->second);
    // The comparison spares the panel a new mark when the selection moves between letters of the
    // same colour.
    if (const auto next = text->selectedColor(); colors && colors->currentColor() != next) colors->markColor(next);
    markChosen();
}

void EditToolbarController::change(const std::function<void()>& settings) {
    // The view's model comes first, because it may be a group. Without a view there must be a
    // model, since it is used unchecked.
    changeInOneStep(previewView ? *previewView->placebleModel : static_cast<ModelPlaceble&>(*model()), settings);
}

Ref<ToolbarView> EditToolbarController::makeCorners() {
    const auto panel = make<CornersView>();
    const Ref<BaseAdditionalInfo> settings = previewView->additionalInfo();
    panel->setRadius(settings->cornerRadius);
    // The callback holds the settings it was made with, not the controller. A panel therefore
    // belongs to those settings and has to be made anew if the element gets others.
    panel->radiusChanged = [settings](double radius) { settings->cornerRadius = radius; };
    return panel;
}

Ref<ToolbarView> EditToolbarController::makeColor() {
    const auto panel = make<ColorPickerView>();
    const Ref<ItemIdentifiable> item = model()->item;
    const Ref<ItemModel> entry = item->itemModel();
    const auto font = as<Font>(item);
    const auto sticker = as<Sticker>(item);
    const Ref<Subtitles> subtitles = itemSettings()->subtitles;
    panel->fontSupportsBlendmode = entry && entry->blendmodeAvailable && !subtitles;
    // The picture is made when the first sample is asked for and then kept in the callback, so
    // many colours cost one rendering. If none could be made, the next call tries again.
    panel->preview = [element = model(), picture = Ref<UIImage>()](const Gradient& color) mutable {
        if (!picture) picture = untinted(*element);
        return picture ? tinted(picture, color) : nullptr;
    };
    panel->setSupportsGradients(!subtitles);
    const auto part = textWithSelectedPart();
    // The most particular source wins: the style of subtitles, then the selected letters, then the
    // whole text, then the sticker. Anything else shows no colour.
    panel->setCurrentColor(subtitles ? std::optional(subtitles->style->baseColor.get())
                           : part    ? part->selectedColor()
                           : font    ? font->tintColor.get()
                           : sticker ? sticker->tintColor.get()
                                     : std::nullopt);
    // Keeps the panel in step when the tint changes elsewhere. A colour picked in the panel comes
    // back here as well, and the comparison stops it from being set a second time.
    if (font && !subtitles)
        panel->following = font->tintColor.afterChange(weakly(panel.get(), [font](ColorPickerView& shown) {
            if (shown.currentColor() != font->tintColor.get()) shown.setCurrentColor(font->tintColor);
        }));
    // The item may be another one by then. Its entry in the catalogue remembers the colour for the next element.
    panel->chosen = weakly(this, [subtitles](EditToolbarController& self, const std::optional<Gradient>& color) {
        // Letters that are selected take the colour alone. The item, its entry in the catalogue
        // and the step made by `change` are all passed over.
        if (const auto text = self.textWithSelectedPart()) return text->applyColor(color);
        const Ref<ItemIdentifiable> item = self.model()->item;
        self.change([&] {
            if (subtitles) {
                // The base colour of subtitles cannot be empty, so choosing none gives white.
                // Texts and stickers store the empty value.
                subtitles->style->baseColor = color.value_or(Gradient(UIColor::white()));
            } else if (const auto font = as<Font>(item)) {
                font->tintColor = color;
            } else if (const auto sticker = as<Sticker>(item)) {
                sticker->tintColor = color;
            }
        });
        // Stays outside `change`, as it concerns the catalogue and not the element. Subtitles
        // leave no colour behind for later elements.
        if (const Ref<ItemModel> entry = item->itemModel(); entry && !subtitles) entry->saveTintColor(color);
    });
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
    // A shadow that is still new is shown as it is stored; otherwise the stored sizes are divided
    // by the scale. At a scale of 2, a radius of 10 in the panel is stored as 20 and shown as 10
    // again.
    const double shownPoint = settings->hasNewShadow() ? 1 : lookScale().shadow;
    panel->show(settings->shadowColor->color, settings->shadowOpacity, settings->shadowRadius / shownPoint,
                settings->shadowEnabled);
    // Also when the drag that has begun it is given up.
    panel->end = settings->shadowEnabled.afterChange(weakly(panel.get(), [settings](ShadowView& shown) {
        if (!settings->shadowEnabled) shown.showNone();
    }));
    panel->setDirection(settings->shadowOffset.get() * (1 / shownPoint));
    panel->direction = settings->shadowOffset.afterChange(
        weakly(this, [settings, weak = Weak<ShadowView>(panel)](EditToolbarController& self) {
            // `weakly` watches over the controller only, so the panel needs a weak pointer of its
            // own.
            const auto shown = weak.lock();
            if (shown && !settings->hasNewShadow())
                shown->setDirection(settings->shadowOffset.get() * (1 / self.lookScale().shadow));
        }));
    panel->directionChanged = weakly(this, [settings](EditToolbarController& self, CGSize offset) {
        self.change([&] {
            // The scale is asked for at each change and not kept from when the panel was made,
            // because the element may have been resized since.
            settings->shadowOffset = offset * self.lookScale().shadow;
            const Ref<ItemAdditionalInfo> item = self.itemSettings();
            // Subtitles carry a style of their own, which has to follow the settings or the two
            // would show different shadows.
            if (item && item->subtitles.get()) item->subtitles->style->shadowOffset = settings->shadowOffset.get();
        });
    });
    panel->shadowChanged = weakly(
        this, [settings](EditToolbarController& self, const UIColor& color, double opacity, double radius, bool isOn) {
            const double point = self.lookScale().shadow;
            // Generic because it fills both the settings and the subtitle style, which are of
            // different types but share these four names.
            const auto write = [&](auto& look) {
                look.shadowEnabled = isOn;
                // Passing through float rounds the value to single precision: 0.3 is stored as
                // about 0.30000001.
                look.shadowOpacity = double(float(opacity));
                look.shadowColor = Gradient(color);
                look.shadowRadius = radius * point;
            };
            self.change([&] {
                // A new shadow has its offset in panel units. It is converted before `write`
                // touches the settings, while `hasNewShadow` still tells of the state before this
                // change. Later changes must not multiply it again.
                if (settings->hasNewShadow()) settings->shadowOffset = settings->shadowOffset.get() * point;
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
    // No colour stands for an outline that is off. The size follows the same rule as the shadow:
    // at a scale of 0.5, a size of 8 is stored as 4 and divided back to 8.
    panel->show(settings->outlineEnabled ? std::optional(settings->outlineColor->color) : std::nullopt,
                settings->outlineSize / (settings->hasNewOutline() ? 1 : lookScale().outline));
    panel->outlineChanged =
        weakly(this, [settings](EditToolbarController& self, const UIColor& color, double size, bool isOn) {
            self.change([&] {
                settings->outlineEnabled = isOn;
                settings->outlineColor = Gradient(color);
                settings->outlineSize = size * self.lookScale().outline;
            });
        });
    return panel;
}

Ref<UIImage> EditToolbarController::sample() const {
    const Ref<EditorPreviewModel> element = model();
    return element ? element->thumbnailImage() : nullptr;
}

Ref<ToolbarView> EditToolbarController::makeEffects(EffectFamily family) {
    const auto panel = make<FilterView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    const Ref<UIImage> picture = sample();
    // A picture exists only if there is an element, so `model()` can be used without a check once
    // `picture` is set. Without one, the effects are still offered, but with no tint.
    panel->setFilters(offeredEffects(family), picture, picture ? tint(model()->item, picture) : std::nullopt);
    panel->setCurrentFilter(currentEffect(*settings, family));
    panel->filterChanged = weakly(
        this, [settings, family](EditToolbarController& self, const Ref<FilterBasicInfo>& effect, double value,
                                 const auto&) { self.change([&] { setEffect(*settings, *effect, family, value); }); });
    return panel;
}

Ref<ToolbarView> EditToolbarController::makeGlass() {
    using Material = GlassinessInfo::MaterialType;
    const auto panel = make<FilterView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    std::vector<Ref<FilterBasicInfo>> offered;
    for (const Material material : allCases(Material())) {
        // Clear glass is not offered over a film; the other materials are.
        if (material == Material::materialClearGlass && isOverVideo) continue;
        offered.push_back(make<GlassinessInfo>(material));
    }
    panel->setFilters(std::move(offered), sample());
    panel->setCurrentFilter(settings->glassinessInfo.get());
    panel->filterChanged = [settings](const Ref<FilterBasicInfo>& effect, double value,
                                      const std::optional<UIColor>& color) {
        // A new object is made, so that the value and colour do not end up in the entry offered by
        // the panel. The cast needs no check because only `GlassinessInfo` entries were offered.
        // No colour becomes a clear one.
        const auto glass = make<GlassinessInfo>(as<GlassinessInfo>(effect)->materialType, value,
                                                Gradient(color.value_or(UIColor::clear())));
        settings->glassinessInfo = glass;
        // The style gets a copy, so that the two do not share one object and a change to one
        // leaves the other alone.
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
        // The empty sticker arrives as null and takes the mask away.
        self.setMask(sticker ? make<Sticker>(sticker) : nullptr);
    });
    // A picture of one's own shows as it is, whatever was done to the mask before.
    const auto useOwn = [settings, shown = Weak<StickersView>(panel)](EditToolbarController& self,
                                                                      const StickerURL& picture) {
        const Ref<Sticker> mask = self.made(picture);
        // `made` has already told the person, and the former mask stays as it was.
        if (!mask) return;
        self.setMask(mask);
        settings->maskIsInverted = false;
        // The switch in the panel has to be turned back too, or it would go on showing the mask as
        // inverted.
        if (const auto panel = shown.lock()) panel->setMaskIsInverted(false);
    };
    panel->imageChanged = weakly(this, useOwn);
    panel->symbolChanged = weakly(this, useOwn);
    panel->itemsView->searchActivated = weakly(this, [](EditToolbarController& self, bool isActive) {
        reportEvent(u"Search"_s, {{"Used", u"Masks"_s}});
        if (isActive) self.growToFullHeight();
    });
    return panel;
}

void EditToolbarController::setMask(const Ref<Sticker>& mask) {
    const Ref<BaseAdditionalInfo> settings = previewView->additionalInfo();
    change([&] {
        settings->mask = mask;
        // The flag follows the mask, so that it is never on without a sticker. Hiding ends in
        // either case, and all of it belongs to one step of undo.
        settings->maskIsEnabled = mask != nullptr;
        settings->maskIsHidden = false;
        // Another sticker comes to where the last one was.
        if (!mask) settings->maskTransform = CATransform3D();
    });
}

void EditToolbarController::tellOfUnreadablePicture(const QString& name) {
    OrvaneAlert("error.title", unreadableFile(false, name).localizedDescription())
        .cancelAction("common.ok_button")
        .show();
}

Ref<Sticker> EditToolbarController::made(const StickerURL& picture) const {
    const auto group = previewView ? as<EditorGroupModel>(previewView->placebleModel) : nullptr;
    const Ref<EditorPreviewModel> element = model();
    // A group knows its project itself; a single element knows it through its item. With neither
    // there is no folder to put the picture in, and the call ends in the same message as a picture
    // that cannot be read.
    const auto folder = group ? group->projectURL : element ? element->item->projectURL : std::nullopt;
    try {
        // Failure comes in two ways, as null or as an `Error`. Both go on to the message below,
        // but only the error leaves a line in the log.
        if (const auto sticker = folder ? makeSticker(picture, *folder) : nullptr) return sticker;
    } catch (const Error& error) {
        print(u"A sticker cannot be made: "_s + error.localizedDescription());
    }
    tellOfUnreadablePicture(picture.name);
    return nullptr;
}
