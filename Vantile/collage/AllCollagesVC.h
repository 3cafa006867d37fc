#pragma once

#include "Vantile/collage/CollageScreenController.h"
#include "platform/ui/UICollectionView.h"

class AllCollagesVCModel;
class CAGradientLayer;
class SegmentedCollectionView;
class UIButton;
struct PickedAsset;

namespace components {
template <class Base>
class Fading;
}

// Where a collage begins: a person picks photos, sees them in every layout that has room for them, and chooses one.
class AllCollagesVC final : public CollageScreenController,
                            public UICollectionViewDataSource,
                            public UICollectionViewDelegate {
public:
    AllCollagesVC();
    ~AllCollagesVC() override;

    // The person leaves without a collage.
    std::function<void()> backHandler;
    // For every editor that is opened from here.
    std::function<void(const PickedAsset&)> customShareHandler;

    const Ref<AllCollagesVCModel> model;

    void viewDidLayoutSubviews() override;
    void viewWillAppear(bool animated) override;
    bool keyPressed(const UIKey& key) override;

protected:
    void viewDidLoad() override;

    int numberOfItems(UICollectionView&, int) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

private:
    void addBar();
    void followModel();
    void showState();
    void showFavorites();
    void updateAspectRatioMenu();
    void updateAddPhotosButton();
    double columnWidth() const;

    void presentMediaPicker();
    void picked(const std::vector<PickedAsset>& chosen);
    void open(int layout);
    void closeScreen();

    const Ref<SegmentedCollectionView> categoriesCollectionView;
    const Ref<components::Fading<UICollectionView>> contentCollectionView;
    const Ref<UIButton> favoritesButton, aspectRatioButton, addPhotosButton;
    // Parts that button from the layouts below it.
    const Ref<UIView> scrim;
    Tokens handlers;
    // Lives while chosen photos are read, and the layout that was chosen meanwhile.
    std::weak_ptr<bool> reading;
    std::optional<qint64> awaitedLayout;
};
