#pragma once

#include "Vantile/catalogue/BaseItemsView.h"

enum class ItemType;
class SimpleItemCell;

class ItemsViewDelegate {
public:
    virtual Ref<UICollectionViewCell> customItemCell(UICollectionView&, IndexPath item) = 0;

protected:
    ~ItemsViewDelegate() = default;
};

// Lets a person choose one font or one pack of stickers for what a panel does. Cells of the panel's own may stand
// first.
class ItemsView : public BaseItemsView {
public:
    ItemsView();

    // Stickers, with or without those that move, or for any other type all fonts.
    void loadItems(ItemType type, bool includeAnimated);

    Weak<ItemsViewDelegate> delegate;
    int numberOfCustomItems = 0;
    std::function<void(int item)> additionalCellPressed;
    std::function<void(const Ref<ItemModel>&)> itemChanged;

protected:
    int numberOfItems(UICollectionView& list, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

    // Not configured yet.
    Ref<SimpleItemCell> dequeueItemCell(UICollectionView& list, const Ref<ItemModel>& item) const;

private:
    void reloadItems();

    std::optional<std::pair<ItemType, bool>> loaded;
    Token catalogueChanges;

    // Whoever seeks something wants to see what is found, and nothing else.
    int shownCustomItems() const { return isSought() ? 0 : numberOfCustomItems; }
    bool isCustom(IndexPath item) const { return item.item < shownCustomItems() && !delegate.isGone(); }
    const Ref<ItemModel>& itemAt(IndexPath item) const {
        return searchedItems()[std::size_t(item.item - shownCustomItems())];
    }
};

// The favourites first, the newest of them at the top.
void sortByFavorites(std::vector<Ref<ItemModel>>& items);
