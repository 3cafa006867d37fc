#include "Vantile/toolbars/FontsToolbarController.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/PreviewCalligraphyTextView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/panels/SubtitlesEffectView.h"
#include "Vantile/subtitles/panels/SubtitlesStyleUIView.h"
#include "Vantile/toolbars/AlignmentView.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "Vantile/toolbars/FilterView.h"
#include "Vantile/toolbars/FontSettingsView.h"
#include "Vantile/toolbars/FontsView.h"
#include "Vantile/toolbars/TextBackgroundView.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/Coder.h"

using namespace Qt::StringLiterals;

namespace {

// The spacing that the catalogue's font has, in the numbers of a text.
double lineSpacing(const FontModel& font) {
    constexpr double perLine = 2.6;
    const auto* text = dynamic_cast<const TextFontModel*>(&font);
    return text ? (text->lineHeightMultiple - 1) * 100 / perLine : -font.lineSpacing;
}
double letterSpacing(const FontModel& font) {
    const auto* picture = dynamic_cast<const ImageFontModel*>(&font);
    return picture ? double(picture->kerning) : 0;
}

double orDefault(double spacing, double ofFont) {
    return spacing == Font::defaultSpacing ? ofFont : spacing;
}

} // namespace

FontsToolbarController::FontsToolbarController(const Ref<PreviewView>& previewView, ToolbarItems item, bool isOverVideo,
                                               const Ref<EditorModel>& page)
    : EditToolbarController(previewView, item, isOverVideo, page) {}

FontsToolbarController::~FontsToolbarController() = default;

// Whoever tries other fonts finds the colour again on coming back.
void FontsToolbarController::didInit() {
    EditToolbarController::didInit();
    const Ref<Font> now = font();
    const Ref<FontModel> entry = now->font;
    if (entry && !itemSettings()->subtitles.get() && entry->tintColor() != now->tintColor.get())
        entry->saveTintColor(now->tintColor);
}

Ref<Font> FontsToolbarController::font() const {
    return as<Font>(model()->item.get());
}

Ref<ToolbarView> FontsToolbarController::makePanel(ToolbarItems item) {
    switch (item) {
    case ToolbarItems::subtitlesStyle:
        return make<SubtitlesStyleUIView>();
    case ToolbarItems::fonts:
        return makeFonts();
    case ToolbarItems::effect:
        return makeEffect();
    case ToolbarItems::alignment:
        return makeSettings();
    case ToolbarItems::textPath:
        return makePath();
    case ToolbarItems::textBackground:
        return makeBackground();
    default:
        return EditToolbarController::makePanel(item);
    }
}

Ref<ToolbarView> FontsToolbarController::makeFonts() {
    fontsView = make<FontsView>();
    if (const QString text = itemSettings()->finalText; !text.isEmpty()) fontsView->customText = text;
    // As soon as whoever writes rests.
    text = itemSettings()->finalText.afterChange(weakly(this, [](FontsToolbarController& self) {
        constexpr double rest = 0.6;
        self.pendingText.cancel();
        self.pendingText = DispatchQueue::main().asyncAfter(rest, weakly(&self, [](FontsToolbarController& self) {
                                                                if (const auto settings = self.itemSettings())
                                                                    self.fontsView->showText(settings->finalText);
                                                            }));
    }));
    fontsView->syncSelectedFont(*font());
    // It may be taken back while the text is typed.
    anotherFont = model()->item.afterChange(
        weakly(this, [](FontsToolbarController& self) { self.fontsView->markFont(self.font()->font); }));
    fontsView->fontChanged =
        weakly(this, [](FontsToolbarController& self, const Ref<FontModel>& chosen) { self.setFont(chosen); });
    fontsView->searchActivated = weakly(this, [](FontsToolbarController& self, bool isActive) {
        reportEvent(u"Search"_s, {{"Used", u"Fonts"_s}});
        if (isActive) self.growToFullHeight();
    });
    return fontsView;
}

void FontsToolbarController::markChosen() {
    const auto part = textWithSelectedPart();
    if (fontsView) fontsView->markFont(part ? part->selectedFont() : font()->font.get());
    updateAvailableControls();
}

// Moving letters have fewer tools.
void FontsToolbarController::updateAvailableControls() {
    if (availableControls() != controls(*previewView)) setupControls();
}

void FontsToolbarController::setFont(const Ref<FontModel>& chosen) {
    const auto outlines = as<TextFontModel>(chosen);
    if (const auto text = textWithSelectedPart(); text && outlines) {
        text->applyFont(outlines);
        return markChosen();
    }
    const Ref<Font> former = font();
    // A text that was to be read on its page still is. Letters that are pictures have colours of their own.
    const bool keepsColor = outlines && as<TextFontModel>(former->font.get());
    const auto next = make<Font>(chosen, keepsColor ? former->tintColor.get() : chosen->tintColor(),
                                 former->alignment.get(), lineSpacing(*chosen), letterSpacing(*chosen));
    const Ref<Subtitles> subtitles = itemSettings()->subtitles;
    // Chosen once more, it is no step among the letters of a text that is typed.
    if (!subtitles && hasSameFields(*next, *former)) return;
    change([&] { model()->item = next; });
    if (subtitles) subtitles->style->font = next->copy();
    forgetPanel(ToolbarItems::color);
    updateAvailableControls();
}

// What the panel shows may be taken back while the text is typed.
void FontsToolbarController::followSettings() {
    const Ref<Font> now = font();
    if (!now) return;
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    const std::function<void()> show = weakly(settingsView.get(), [now, settings](FontSettingsView& shown) {
        shown.alignmentView->setCurrentAlignment(now->alignment);
        shown.alignmentView->setTextCase(settings->textCase);
        if (!now->font.get()) return;
        shown.letterSpacingSlider->value = orDefault(now->letterSpacing, letterSpacing(*now->font.get()));
        shown.lineSpacingSlider->value = orDefault(now->lineSpacing, lineSpacing(*now->font.get()));
    });
    show();
    look.clear();
    look.add(settings->textCase.afterChange(show));
    look.add(now->alignment.afterChange(show));
    look.add(now->letterSpacing.afterChange(show));
    look.add(now->lineSpacing.afterChange(show));
}

Ref<ToolbarView> FontsToolbarController::makeSettings() {
    settingsView = make<FontSettingsView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    followSettings();
    anotherLook = model()->item.afterChange(weakly(this, [](auto& self) { self.followSettings(); }));
    const bool isSubtitles = settings->subtitles.get() != nullptr;
    settingsView->letterSpacingSlider->setHidden(isSubtitles);
    settingsView->lineSpacingSlider->setHidden(isSubtitles);
    settingsView->bind(settings->fontSize, settings->automaticFontSize);

    settingsView->alignmentView->alignmentChanged =
        weakly(this, [settings](FontsToolbarController& self, NSTextAlignment alignment) {
            self.font()->alignment = alignment;
            if (const Ref<Subtitles> subtitles = settings->subtitles) subtitles->style->font = self.font()->copy();
        });
    settingsView->alignmentView->textCaseChanged = [settings](TextCase textCase) {
        settings->textCase = textCase;
        if (const Ref<Subtitles> subtitles = settings->subtitles) subtitles->style->textCase = textCase;
    };
    settingsView->letterSpacingChanged = weakly(this, [](FontsToolbarController& self, double spacing) {
        self.font()->letterSpacing = spacing;
        self.showMeanwhile();
    });
    settingsView->lineSpacingChanged = weakly(this, [](FontsToolbarController& self, double spacing) {
        self.font()->lineSpacing = spacing;
        self.showMeanwhile();
    });
    settingsView->fontSizeChanged =
        weakly(this, [settings](FontsToolbarController& self, bool isAutomatic, double size) {
            self.change([&] {
                settings->fontSize = size;
                settings->automaticFontSize = isAutomatic;
            });
            self.showMeanwhile();
        });
    return settingsView;
}

Ref<ToolbarView> FontsToolbarController::makeEffect() {
    const auto panel = make<SubtitlesEffectView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    const Ref<Subtitles> subtitles = settings->subtitles;
    panel->show(subtitles ? subtitles->style->animationEffect.get() : SubtitlesAnimationEffect::none,
                page ? page->thumbnailImage.get() : nullptr);
    panel->effectChanged = weakly(this, [settings](FontsToolbarController& self, SubtitlesAnimationEffect effect) {
        const Ref<Subtitles> subtitles = settings->subtitles;
        if (!subtitles) return;
        self.change([&] {
            subtitles->style->animationEffect = effect;
            settings->subtitles = subtitles;
        });
    });
    return panel;
}

// At the end of a change the element makes its picture by itself.
void FontsToolbarController::showMeanwhile() {
    const Ref<EditorPreviewModel> text = model();
    if (text->modelChangeState == EditorPreviewModelState::editing) text->regenerateImage(text->item, true);
}

Ref<ToolbarView> FontsToolbarController::makePath() {
    const auto panel = make<FilterView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    std::vector<Ref<FilterBasicInfo>> paths;
    for (const auto type : allCases(PathInfo::PathType()))
        paths.push_back(make<PathInfo>(type));
    // A circle begins as a straight line, and nobody would see that it has been chosen.
    constexpr double firstBend = 0.25;
    paths[std::size_t(PathInfo::PathType::circle)]->tempValue = firstBend;
    panel->setFilters(std::move(paths), nullptr);
    panel->setCurrentFilter(settings->pathInfo.get());
    panel->filterChanged = weakly(
        this, [settings](FontsToolbarController& self, const Ref<FilterBasicInfo>& path, double value, const auto&) {
            settings->pathInfo = make<PathInfo>(as<PathInfo>(path)->pathType, value);
            self.showMeanwhile();
        });
    return panel;
}

Ref<ToolbarView> FontsToolbarController::makeBackground() {
    const auto panel = make<TextBackgroundView>();
    const Ref<ItemAdditionalInfo> settings = itemSettings();
    panel->show(settings->textBackgroundInfo);
    panel->textBackgroundChanged =
        weakly(this, [settings](FontsToolbarController& self, const TextBackgroundInfo& plate) {
            settings->textBackgroundInfo = plate;
            self.showMeanwhile();
        });
    return panel;
}
