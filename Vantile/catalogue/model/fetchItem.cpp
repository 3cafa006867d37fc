#include "Vantile/catalogue/model/fetchItem.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"

void fetchPreview(const Ref<ItemModel>& item) {
    if (!item->isInitialyDownloaded) ItemsManager::shared()->downloadItem(item, true);
}

void fetchItem(const Ref<ItemModel>& item) {
    fetchPreview(item);
    ItemsManager::shared()->downloadItem(item, false);
}
