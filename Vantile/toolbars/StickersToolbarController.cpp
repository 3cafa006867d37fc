#include "Vantile/toolbars/StickersToolbarController.h"

#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/imports/PageMedia.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewView.h"
#include "Vantile/stickers/StickersView.h"
#include "Vantile/stickers/SymbolStickerView.h"
#include "Vantile/toolbars/GIFAnimationView.h"
#include "Vantile/toolbars/PhotoStickerView.h"

#include <algorithm>

Ref<Sticker> StickersToolbarController::sticker() const {
    return as<Sticker>(model()->item.get());
}

Ref<ToolbarView> StickersToolbarController::makePanel(ToolbarItems item) {
    switch (item) {
    case ToolbarItems::stickers:
        return makeStickers();
    case ToolbarItems::photoStickers:
        return makePhoto();
    case ToolbarItems::background:
        return makeBackground();
    case ToolbarItems::symbolSticker:
        return makeSymbol();
    case ToolbarItems::gifAnimation:
        return makeAnimation();
    default:
        return EditToolbarController::makePanel(item);
    }
}

void StickersToolbarController::markChosen() {
    const Ref<Sticker> now = sticker();
    if (!now) return;
    for (const auto& [item, panel] : controlViewsMap) {
        if (const auto list = as<StickersView>(panel)) list->markSticker(now);
        const auto symbols = as<SymbolStickerView>(panel);
        if (symbols && now->symbolID) symbols->setSymbol(now->symbolID->id, now->symbolID->weight);
    }
    updateAvailableControls();
}

void StickersToolbarController::replace(const Ref<Sticker>& next) {
    if (!next) return;
    const Ref<Sticker> former = sticker();
    // A list shows its stickers in the colour of their pack.
    next->tintColor = former->tintColor ? former->tintColor.get() : next->sticker.get()->tintColor();
    next->contentMode = former->contentMode.get();
    next->repeatCount = former->repeatCount.get();
    next->animationSpeed = former->animationSpeed.get();
    change([&] { model()->item = next; });
    updateAvailableControls();
}

void StickersToolbarController::updateAvailableControls() {
    forgetPanel(ToolbarItems::color);
    setupControls();
    const auto& offered = availableControls();
    if (std::ranges::find(offered, currentControl().get()) == offered.end()) setCurrentControl(offered.front());
}

Ref<ToolbarView> StickersToolbarController::makeStickers() {
    // The list shows how others would look in its place.
    const Ref<StickerModel> now = sticker()->sticker;
    if (now && !now->pack.isGone() && sticker()->tintColor) now->saveTintColor(sticker()->tintColor);
    const auto panel = make<StickersView>(isOverVideo);
    panel->setSticker(sticker());
    panel->stickerChanged = weakly(this, [](StickersToolbarController& self, const Ref<StickerModel>& chosen) {
        if (chosen) self.replace(make<Sticker>(chosen));
    });
    panel->imageChanged =
        weakly(this, [](StickersToolbarController& self, const StickerURL& photo) { self.replace(self.made(photo)); });
    panel->symbolChanged = weakly(
        this, [](StickersToolbarController& self, const StickerURL& symbol) { self.replace(self.made(symbol)); });
    panel->itemsView->searchActivated = weakly(this, [](StickersToolbarController& self, bool isActive) {
        if (isActive) self.growToFullHeight();
    });
    return panel;
}

Ref<ToolbarView> StickersToolbarController::makePhoto() {
    const auto panel = make<PhotoStickerView>();
    panel->imageChanged =
        weakly(this, [panel = Weak<PhotoStickerView>(panel)](StickersToolbarController& self, const StickerURL& photo) {
            bool isReadable = true;
            self.change([&] { isReadable = replacePhoto(*self.model(), photo); });
            if (!isReadable) return tellOfUnreadablePicture(photo.name);
            self.updateAvailableControls();
            if (const auto living = panel.lock()) living->setModel(self.model());
        });
    panel->modeChanged = weakly(this, [](StickersToolbarController& self, UIViewContentMode mode) {
        self.change([&] { self.sticker()->contentMode = mode; });
    });
    return panel;
}

Ref<ToolbarView> StickersToolbarController::makeBackground() {
    const auto panel = make<PhotoStickerView>();
    panel->replacement = weakly(this, [](StickersToolbarController& self) {
        if (self.replaceBackground) self.replaceBackground();
    });
    return panel;
}

Ref<ToolbarView> StickersToolbarController::makeSymbol() {
    const auto panel = make<SymbolStickerView>();
    if (const auto symbol = sticker()->symbolID) panel->setSymbol(symbol->id, symbol->weight);
    panel->symbolChanged = weakly(
        this, [](StickersToolbarController& self, const StickerURL& symbol) { self.replace(self.made(symbol)); });
    return panel;
}

Ref<ToolbarView> StickersToolbarController::makeAnimation() {
    const auto panel = make<GIFAnimationView>();
    panel->show(sticker()->repeatCount, sticker()->animationSpeed);
    panel->repeatCountChanged = weakly(this, [](StickersToolbarController& self, float count) {
        self.change([&] { self.sticker()->repeatCount = count; });
    });
    panel->speedChanged =
        weakly(this, [](StickersToolbarController& self, double speed) { self.sticker()->animationSpeed = speed; });
    return panel;
}
