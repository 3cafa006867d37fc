#pragma once

#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIViewController.h"

class ItemModel;
class PackModel;
class StickerPackRecolorButton;
class ToastView;
class UIButton;
class UILabel;

// A pack of the catalogue. A tap copies a sticker for any other program; a background begins a project.
class StickerPackViewController final : public UIViewController,
                                        public UICollectionViewDataSource,
                                        public UICollectionViewDelegate {
public:
    // An item that is a pack as well.
    explicit StickerPackViewController(const Ref<ItemModel>& modelPack);
    ~StickerPackViewController() override;

    std::function<void(const Ref<ItemModel>& background)> openEditorHandler;
    // Lets the person choose a colour for all stickers of the pack. Without it there is no button for that.
    std::function<void()> recolorHandler;
    // The pack has another colour.
    void colorChanged();

    void viewDidAppear(bool animated) override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

    int numberOfItems(UICollectionView&, int) override { return int(items.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

private:
    static int stickersInRow();
    void toggleStickersInRow();
    void updateRowButton();
    void toggleFavorite();
    void openAuthorPage();
    void copy(const ItemModel& item);
    void useSelection();
    void close();
    Ref<ItemModel> selection() const;
    void showToast(const QString& title, const QString& subtitle, const Ref<UIImage>& image,
                   std::optional<double> seconds = {});

    const Ref<ItemModel> modelPack;
    const std::vector<Ref<ItemModel>> items;
    const bool hasBackgrounds;
    const Ref<UICollectionView> collectionView;
    const Ref<UILabel> nameLabel;
    const Ref<UIButton> backButton, authorButton, rowButton, favoriteButton;
    // Bears the colour of the pack.
    const Ref<StickerPackRecolorButton> recolorButton;
    // Shares a sticker, or begins a project with a background.
    const Ref<UIButton> useButton;
    Weak<ToastView> toast;
};
