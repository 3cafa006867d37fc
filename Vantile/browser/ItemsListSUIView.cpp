#include "Vantile/browser/ItemsListSUIView.h"

#include "Vantile/catalogue/ItemsListView.h"
#include "platform/foundation/DispatchQueue.h"

ItemsListSUIView::Coordinator::Coordinator(const ItemsListSUIView& view)
    : isEmpty(view.isEmpty)
    , filterItems(view.filterItems) {}

// The list is changed while the screen is updated: what comes of it is told in the next turn.
void ItemsListSUIView::Coordinator::subscribe(ItemsListView& list) {
    subscriptions.add(list.searchedItems.sink([binding = isEmpty](const auto& items) {
        DispatchQueue::main().async([binding, isEmpty = items.empty()] { binding.set(isEmpty); });
    }));
    subscriptions.add(list.availableFilters.sink([binding = filterItems](const FilterItems& filters) {
        DispatchQueue::main().async([binding, filters] { binding.set(filters); });
    }));
}

Ref<ItemsListView> ItemsListSUIView::makeUIView(const Ref<Coordinator>& coordinator) const {
    const auto list = make<ItemsListView>();
    list->delegate = delegate;
    coordinator->subscribe(*list);
    return list;
}

void ItemsListSUIView::updateUIView(ItemsListView& list, const Ref<Coordinator>& coordinator) const {
    list.setType(type.get());
    list.setSearchText(searchText.get());
    list.setCurrentFilter(currentFilter.get());
    // Hearts may have been given on the screens above.
    const bool isSeen = viewDidAppear.get();
    if (isSeen && !std::exchange(coordinator->wasSeen, isSeen)) list.reloadItems();
    coordinator->wasSeen = isSeen;
}
