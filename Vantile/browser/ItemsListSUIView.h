#pragma once

#include "Vantile/browser/MainViewDelegate.h"
#include "Vantile/catalogue/FilterItem.h"
#include "Vantile/catalogue/ItemsListType.h"
#include "platform/declarative/Binding.h"
#include "platform/declarative/Representable.h"
#include "platform/foundation/Token.h"

class ItemsListView;

// The catalogue's list on a declarative screen, which chooses what it shows and learns what it found.
struct ItemsListSUIView {
    Binding<ItemsListType> type;
    Binding<QString> searchText;
    Binding<bool> isEmpty;
    Binding<FilterItems> filterItems;
    Binding<FilterItem> currentFilter;
    Binding<bool> viewDidAppear;
    Weak<MainViewDelegate> delegate;

    struct Coordinator : Object {
        explicit Coordinator(const ItemsListSUIView& view);
        void subscribe(ItemsListView& list);

        const Binding<bool> isEmpty;
        const Binding<FilterItems> filterItems;
        Tokens subscriptions;
        bool wasSeen = false;
    };
    Ref<ItemsListView> makeUIView(const Ref<Coordinator>& coordinator) const;
    void updateUIView(ItemsListView& view, const Ref<Coordinator>& coordinator) const;
};
