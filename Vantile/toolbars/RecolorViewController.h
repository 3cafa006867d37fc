#pragma once

#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIViewController.h"

class ColorPickerView;
class ItemModel;
class ToolbarHeaderView;
class UIButton;

// Gives all stickers of a pack one colour. It shows them above the colours, and the one in the middle tries the ways of
// mixing them.
class RecolorViewController final : public UIViewController,
                                    public UICollectionViewDataSource,
                                    public UICollectionViewDelegate {
public:
    // An item that is a pack as well.
    explicit RecolorViewController(const Ref<ItemModel>& modelPack);
    ~RecolorViewController() override;

    // The pack keeps its colour by then.
    std::function<void()> colorChanged;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

    int numberOfItems(UICollectionView&, int) override { return int(stickers.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    void scrollViewDidEndDragging(UIScrollView&, bool willDecelerate) override;
    void scrollViewDidEndDecelerating(UIScrollView&) override { selectCenteredSticker(); }

private:
    void selectCenteredSticker();
    void select(const Ref<ItemModel>& sticker);

    const Ref<ItemModel> modelPack;
    const std::vector<Ref<ItemModel>> stickers;
    const Ref<UICollectionView> stickersCollectionView;
    const Ref<ToolbarHeaderView> headerView;
    const Ref<ColorPickerView> colorPicker;
    const Ref<UIButton> closeButton;
    Ref<ItemModel> selectedSticker;
};
