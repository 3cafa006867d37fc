#pragma once

#include "Vantile/catalogue/ItemCell.h"
#include "platform/ui/UICollectionView.h"

class BackgroundModel;
class BackgroundPackModel;

// A pack of backgrounds as a strip of its pictures, or with all of them in sight.
class CollectionItemCell final : public ItemCell, public UICollectionViewDataSource, public UICollectionViewDelegate {
public:
    CollectionItemCell();

    // Of one background: width divided by height.
    double aspectRatio = 9.0 / 16;
    // All that a pack has, as squares in a grid. To be set before it shows the pack.
    bool isWhole = false;
    static double wholeHeight(std::size_t pictures, double width);
    // At both sides, where the cell has the whole width of its list.
    void setMargin(double margin);
    // So high that the first six fill a group of that width.
    static double heightFor(double width);
    // Shows the whole pack. Without it there is no button for that.
    std::function<void(const Ref<BackgroundPackModel>&)> seeAllHandler;
    // The background that stands out.
    Ref<ItemModel> selectedItem;
    void scheduleSelectCurrentItem();

    void configureForCurrentItem() override;
    void prepareForReuse() override;
    void layoutSubviews() override;

protected:
    void bindDownloadState() override;
    void updateSelectionAppearance() override {}
    // The strip can be moved and tapped while the pack is still to come.
    bool isOneTarget() const override { return false; }

private:
    int numberOfItems(UICollectionView&, int) override { return int(collectionItems.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

    std::optional<IndexPath> selectedIndexPath() const;

    double margin = 16;
    const Ref<UICollectionView> itemsCollectionView;
    const Ref<UIButton> seeAllButton;
    std::vector<Ref<BackgroundModel>> collectionItems;
};
