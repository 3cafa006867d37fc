#pragma once

#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIViewController.h"

class ItemModel;

// Everything of the catalogue that a person has marked, the oldest first, as it was when the screen came.
class FavoritesViewController final : public UIViewController,
                                      public UICollectionViewDataSource,
                                      public UICollectionViewDelegate {
public:
    FavoritesViewController();
    ~FavoritesViewController() override;

    void viewWillAppear(bool animated) override;

protected:
    void viewDidLoad() override;

private:
    int numberOfItems(UICollectionView&, int) override { return int(items.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

    Ref<UICollectionView> collectionView;
    std::vector<Ref<ItemModel>> items;
};
