#include "Vantile/toolbars/SelectStickersToolbarController.h"

#include "Vantile/catalogue/ItemsView.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/stickers/StickersView.h"
#include "Vantile/stickers/SymbolPickerView.h"
#include "Vantile/stickers/SymbolStickerView.h"
#include "platform/foundation/Analytics.h"

using namespace Qt::StringLiterals;

SelectStickersToolbarController::SelectStickersToolbarController(bool showAnimated, const Ref<UIImage>& copiedImage)
    : CarryingToolbarController(nullptr, ToolbarItems::stickers)
    , showAnimated(showAnimated)
    , copiedImage(copiedImage) {
    hideBottomView = true;
}

SelectStickersToolbarController::~SelectStickersToolbarController() = default;

void SelectStickersToolbarController::setupControls() {
    stickersView = make<StickersView>(showAnimated, copiedImage);
    const auto telling = weakly(this, [](SelectStickersToolbarController& self, const auto& chosen) {
        if (const auto told = self.selectionDelegate.lock()) told->selectStickersToolbarDidSelect(chosen);
    });
    stickersView->stickerChanged = telling;
    stickersView->imageChanged = telling;
    stickersView->symbolChanged = telling;
    stickersView->peelDelegate = this;
    stickersView->itemsView->searchActivated = weakly(this, [](auto& self, bool isActive) {
        reportEvent(u"Search"_s, {{"Used", u"Stickers"_s}});
        if (isActive) self.growToFullHeight();
    });
    controlViewsMap[ToolbarItems::stickers] = stickersView;
    bindControlViews();
    setAvailableControls({ToolbarItems::stickers});
}

bool SelectStickersToolbarController::showCarried(const CGRect& frame) {
    const auto told = selectionDelegate.lock();
    return told && told->selectStickersToolbarDidMove(frame);
}

void SelectStickersToolbarController::drop(const Ref<Object>& thing, const CGRect& frame, double angle) {
    const auto told = selectionDelegate.lock();
    if (!told) return;
    if (const auto sticker = as<StickerModel>(thing)) return told->selectStickersToolbarDidDrop(sticker, frame, angle);
    const auto symbol = makeSymbolSticker(as<CarriedSymbol>(thing)->symbol);
    if (symbol) told->selectStickersToolbarDidDrop(*symbol, frame, angle);
}
