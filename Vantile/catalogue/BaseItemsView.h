#pragma once

#include "Vantile/catalogue/FilterItem.h"
#include "Vantile/toolbars/base/ToolbarView.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UISearchBar.h"

class EmptyListView;
struct Notification;

// A grid of the catalogue in a panel, narrowed by a filter and by what is sought in the panel's header. Subclasses
// bring the items and their cells:
//
//     items = …; filterItems = …; applyCurrentFilter(); updateFilterMenu();
class BaseItemsView : public ToolbarView,
                      public UICollectionViewDataSource,
                      public UICollectionViewDelegate,
                      public UISearchBarDelegate {
public:
    BaseItemsView();
    ~BaseItemsView() override;

    std::vector<Ref<ItemModel>> items;
    // What is left of them by the filter, and of these by the search: that is shown.
    const std::vector<Ref<ItemModel>>& filteredItems() const { return filtered; }
    const std::vector<Ref<ItemModel>>& searchedItems() const { return searched; }
    FilterItem currentFilter;
    // Without them there is no menu.
    std::optional<FilterItems> filterItems;

    bool searchIsActive() const { return isSearching; }
    std::function<void(bool)> searchActivated;

    // After a change of the items or the filter.
    void applyCurrentFilter();
    void updateFilterMenu();
    // Where the chosen item is, if it is shown.
    virtual std::optional<IndexPath> currentItemIndexPath() const { return std::nullopt; }
    void reloadCurrentItem();
    void selectCurrentItem();
    // Marks the item, but the list stays where it is.
    void markCurrentItem() { collectionView->selectItem(currentItemIndexPath(), false); }

    const Ref<UICollectionView> collectionView;

    void setHeaderView(const Ref<ToolbarHeaderView>& header) override;
    // Shows the search field and the filters.
    void configureHeader() override;
    bool usesHeader() const override { return true; }

protected:
    int numberOfItems(UICollectionView&, int) override { return int(searched.size()); }
    // A text in the search field narrows the list.
    bool isSought() const { return !sought().isEmpty(); }

private:
    QString sought() const;
    void selectFilter(const FilterItem& filter);
    void applySearch();
    void setSearchActive(bool isActive);
    void keyboardWillShow(const Notification& notification);
    void keyboardWillHide(const Notification& notification);
    void setBottomInset(double inset);

    void searchBarTextDidBeginEditing(UISearchBar&) override { setSearchActive(true); }
    void searchBarTextDidChange(UISearchBar&, const QString&) override { applySearch(); }
    void searchBarCancelButtonClicked(UISearchBar&) override { setSearchActive(false); }
    void searchBarTextDidEndEditing(UISearchBar& bar) override;

    const Ref<EmptyListView> emptyView;
    std::vector<Ref<ItemModel>> filtered, searched;
    bool isSearching = false;
};
