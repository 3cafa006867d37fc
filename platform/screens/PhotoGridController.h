#pragma once

#include "platform/photos/PHAsset.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIDocumentPickerViewController.h"
#include "platform/ui/UIViewController.h"

class PHPickerViewController;
struct Notification;

// All photos and videos in rows of three, of which some can be chosen.
class PhotoGridController final : public UIViewController,
                                  public UICollectionViewDataSource,
                                  public UICollectionViewDelegate,
                                  public UICollectionViewDataSourcePrefetching,
                                  public UIDocumentPickerDelegate {
public:
    explicit PhotoGridController(PHPickerViewController& picker);

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void prefetchItems(UICollectionView&, const std::vector<IndexPath>& items) override;
    // Return adds what is chosen.
    bool keyPressed(const UIKey& key) override;
    void documentPickerDidPickDocuments(UIDocumentPickerViewController&, const std::vector<QUrl>& files) override;

protected:
    void viewDidLoad() override;

private:
    // Again when a person comes back, perhaps with a new photo.
    void look();
    void cameBack(const Notification& notification);
    void show(const std::vector<Ref<PHAsset>>& found);
    void showEmpty();
    // For what lies outside of the library.
    void showFolders();
    void updateChoice();
    bool addsChosen(const UIKey& key);
    bool isOffered(const PHAsset& asset) const;
    void tellWhyNoVideos();
    // 1 for the first one chosen, 0 for all others.
    int placeInChoice(const PHAsset& asset) const;

    const Weak<PHPickerViewController> picker;
    std::vector<Ref<PHAsset>> assets;
    std::vector<Ref<PHAsset>> chosen;
    bool hasLooked = false;
    Ref<UICollectionView> grid;
    // In its place while there is nothing.
    Ref<UIView> notice;
    // The last click, whose second half adds that photo at once.
    Ref<PHAsset> clicked;
    double clickTime = 0;
};
