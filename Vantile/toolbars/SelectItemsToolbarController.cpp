#include "Vantile/toolbars/SelectItemsToolbarController.h"

#include "Vantile/catalogue/ItemsView.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/rendering/FontImageGenerator.h"
#include "platform/foundation/Analytics.h"

using namespace Qt::StringLiterals;

SelectItemsToolbarController::SelectItemsToolbarController(ItemType type, bool showAnimated)
    : BaseEditToolbarController(nullptr, ToolbarItems::items)
    , type(type)
    , showAnimated(showAnimated) {
    hideBottomView = true;
}

SelectItemsToolbarController::~SelectItemsToolbarController() = default;

void SelectItemsToolbarController::setupControls() {
    const auto list = make<ItemsView>();
    list->loadItems(type, showAnimated);
    list->searchActivated =
        weakly(this, [](SelectItemsToolbarController& self, bool isActive) { self.search(isActive); });
    list->itemChanged =
        weakly(this, [](SelectItemsToolbarController& self, const Ref<ItemModel>& item) { self.select(item); });
    controlViewsMap[ToolbarItems::items] = list;
    bindControlViews();
    setAvailableControls({ToolbarItems::items});
}

void SelectItemsToolbarController::select(const Ref<ItemModel>& item) {
    reportEvent(u"New project font"_s, {{item->versionDescription().toUtf8(), item->id}});
    if (!item->isDownloaded) return;
    // The previews that are still being made would hold up the page.
    FontImageGenerator::shared().cancelAllOperations();
    const auto told = selectionDelegate.lock();
    if (const auto font = as<FontModel>(item); font && told) told->selectItemsToolbarDidSelectFont(font);
}

void SelectItemsToolbarController::search(bool isActive) {
    reportEvent(u"Search"_s, {{"Used", u"Items"_s}});
    if (isActive) growToFullHeight();
}
