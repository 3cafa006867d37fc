#include "Vantile/toolbars/SelectStickersToolbarController.h"

#include "Vantile/catalogue/ItemsView.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerURL.h"
#include "Vantile/stickers/StickersView.h"

SelectStickersToolbarController::SelectStickersToolbarController(bool showAnimated, const Ref<UIImage>& copiedImage)
    : BaseEditToolbarController(nullptr, ToolbarItems::stickers)
    , showAnimated(showAnimated)
    , copiedImage(copiedImage) {
    hideBottomView = true;
}

SelectStickersToolbarController::~SelectStickersToolbarController() = default;

void SelectStickersToolbarController::setupControls() {
    const auto view = make<StickersView>(showAnimated, copiedImage);
    const auto telling = weakly(this, [](SelectStickersToolbarController& self, const auto& chosen) {
        if (const auto told = self.selectionDelegate.lock()) told->selectStickersToolbarDidSelect(chosen);
    });
    view->stickerChanged = telling;
    view->imageChanged = telling;
    view->symbolChanged = telling;
    controlViewsMap[ToolbarItems::stickers] = view;
    bindControlViews();
    setAvailableControls({ToolbarItems::stickers});
}
