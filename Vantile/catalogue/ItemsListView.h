#pragma once

#include "Vantile/catalogue/FilterItem.h"
#include "Vantile/catalogue/ItemsListDelegate.h"
#include "Vantile/catalogue/ItemsListType.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Token.h"
#include "platform/ui/UICollectionView.h"

struct Notification;

// How a list lies on its screen.
struct ItemsListLayout {
    int columns = 2;
    double itemHeight = 100, packHeight = 216;
    // What stands over the list at its top; the items fade out below it.
    double header = 64;
    // Where the tabs of the screen stand in that row, and not at the foot.
    double wideHeader = 76, wideFooter = 16;
};

// A list of the catalogue: everything of one kind, narrowed by a filter and by what is sought.
class ItemsListView final : public UIView,
                            public UICollectionViewDataSource,
                            public UICollectionViewDelegate,
                            public UICollectionViewDragDelegate,
                            public UICollectionViewDropDelegate {
public:
    explicit ItemsListView(const ItemsListLayout& layout = {});
    ~ItemsListView() override;

    Weak<ItemsListDelegate> delegate;

    ItemsListType type() const { return listType; }
    void setType(ItemsListType type);
    void setSearchText(const QString& text);
    void setCurrentFilter(const FilterItem& filter);
    // Asks for the favourites again, which may have changed elsewhere.
    void reloadItems();

    CGPoint contentOffset() const { return collectionView->contentOffset(); }
    void setContentOffset(CGPoint offset) { collectionView->setContentOffset(offset); }

    void layoutSubviews() override;

    // What the list offers, and what it shows.
    Published<FilterItems> availableFilters;
    Published<std::vector<Ref<ItemModel>>> searchedItems;

private:
    void applyCurrentFilter();
    void applySearch();
    void keyboardWillShow(const Notification& notification);
    void keyboardWillHide(const Notification& notification);
    double header() const;
    double footer() const;

    // The favourite backgrounds are a section of their own, so that nothing gets above them.
    bool hasBackgroundSection() const;
    std::size_t place(IndexPath item) const { return std::size_t(item.item + item.section); }
    Ref<ItemModel> itemAt(IndexPath item) const { return searchedItems.get()[place(item)]; }
    void open(const Ref<ItemModel>& item);

    int numberOfSections(UICollectionView&) override { return hasBackgroundSection() ? 2 : 1; }
    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath item) override;
    UIEdgeInsets insetForSection(UICollectionView&, const UICollectionViewFlowLayout&, int section) override;
    double minimumInteritemSpacing(UICollectionView&, const UICollectionViewFlowLayout&, int section) override;
    bool hasPacks(int section) const;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    std::vector<UISwipeAction> swipeActionsForItem(UICollectionView&, IndexPath item) override;
    Ref<UIContextMenuConfiguration> contextMenuForItem(UICollectionView&, IndexPath item, CGPoint) override;
    Ref<Object> objectForBeginningDrag(UICollectionView&, IndexPath item) override;
    UIDropOperation dropOperation(UICollectionView&, CGPoint location, std::optional<IndexPath> destination) override;
    void performDrop(UICollectionView&, UICollectionViewDropCoordinator& coordinator) override;

    const ItemsListLayout measures;
    const Ref<UICollectionView> collectionView;
    ItemsListType listType = ItemsListType::colorFont;
    FilterItem currentFilter;
    QString searchText;
    std::vector<Ref<ItemModel>> items, filteredItems;
    Tokens subscriptions;
};
