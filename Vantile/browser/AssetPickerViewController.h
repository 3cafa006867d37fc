#pragma once

#include "platform/photos/PHAsset.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIViewController.h"

struct PickedAsset;

// The films of a person, newest first. One of them begins a project with captions.
class AssetPickerViewController final : public UIViewController,
                                        public UICollectionViewDataSource,
                                        public UICollectionViewDelegate,
                                        public UICollectionViewDataSourcePrefetching {
public:
    AssetPickerViewController();
    ~AssetPickerViewController() override;

    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView& view, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void prefetchItems(UICollectionView&, const std::vector<IndexPath>& items) override;

protected:
    void viewDidLoad() override;

private:
    void presentSystemPicker();
    Task<> open(Ref<AssetPickerViewController> self, QUrl film);
    void back();
    double side() const;

    const Ref<UIView> headerView;
    const Ref<UIButton> backButton, albumsButton;
    Ref<UICollectionView> collectionView;
    std::vector<Ref<PHAsset>> fetchResult;
    // The film that was chosen last counts.
    TaskHandle copying;
};
