#include "Vantile/toolbars/StickersToolbarController.h"

#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewView.h"
#include "Vantile/stickers/StickersView.h"
#include "Vantile/stickers/SymbolStickerView.h"
#include "Vantile/toolbars/GIFAnimationView.h"

Ref<Sticker> StickersToolbarController::sticker() const {
    return as<Sticker>(model()->item.get());
}

Ref<ToolbarView> StickersToolbarController::makePanel(ToolbarItems item) {
    switch (item) {
    case ToolbarItems::stickers:
        return makeStickers();
    case ToolbarItems::symbolSticker:
        return makeSymbol();
    case ToolbarItems::gifAnimation:
        return makeAnimation();
    default:
        return EditToolbarController::makePanel(item);
    }
}

void StickersToolbarController::replace(const Ref<Sticker>& next) {
    if (!next) return;
    next->tintColor = next->sticker.get() ? next->sticker.get()->tintColor() : sticker()->tintColor.get();
    change([&] { model()->item = next; });
    forgetPanel(ToolbarItems::color);
}

Ref<ToolbarView> StickersToolbarController::makeStickers() {
    const auto panel = make<StickersView>(true);
    panel->setSticker(sticker());
    panel->stickerChanged = weakly(this, [](StickersToolbarController& self, const Ref<StickerModel>& chosen) {
        if (chosen) self.replace(make<Sticker>(chosen));
    });
    panel->imageChanged = weakly(
        this, [](StickersToolbarController& self, const PhotoStickerURL& photo) { self.replace(self.made(photo)); });
    panel->symbolChanged = weakly(
        this, [](StickersToolbarController& self, const SymbolStickerURL& symbol) { self.replace(self.made(symbol)); });
    panel->itemsView->searchActivated = weakly(this, [](StickersToolbarController& self, bool isActive) {
        if (isActive) self.growToFullHeight();
    });
    return panel;
}

Ref<ToolbarView> StickersToolbarController::makeSymbol() {
    const auto panel = make<SymbolStickerView>();
    if (const auto symbol = sticker()->symbolID) panel->setSymbol(symbol->id, symbol->weight);
    panel->symbolChanged = weakly(
        this, [](StickersToolbarController& self, const SymbolStickerURL& symbol) { self.replace(self.made(symbol)); });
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
