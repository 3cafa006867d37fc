#pragma once

#include "Vantile/catalogue/BaseItemsView.h"

class PeelOffInteractionDelegate;
class StickerModel;
class StickerPackModel;

// The stickers of one pack, to choose one from.
class StickerPackView final : public BaseItemsView {
public:
    // A mask may also be none: that is the first choice then.
    StickerPackView(const Ref<StickerPackModel>& pack, bool showEmptySticker);

    const Ref<StickerPackModel> stickerPack;
    Ref<StickerModel> selectedSticker;
    // With one, stickers can be peeled off the list.
    Weak<PeelOffInteractionDelegate> peelDelegate;
    // Nothing stands for none.
    std::function<void(const Ref<StickerModel>&)> stickerChanged;

    std::optional<IndexPath> currentItemIndexPath() const override;

protected:
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
};
