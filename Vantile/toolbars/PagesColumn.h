#pragma once

#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIGestureRecognizer.h"

class EditorModel;
class UIButton;
class UIMenu;
class UIPanGestureRecognizer;

// The pages one below the other. A click opens one, the mouse carries it to another place (a finger holds it first),
// and the right button opens both the page and its menu. Alt with an arrow moves the page that the keys have reached,
// and Delete takes it away.
class PagesColumn final : public UIView,
                          public UICollectionViewDataSource,
                          public UICollectionViewDelegate,
                          public UIGestureRecognizerDelegate {
public:
    explicit PagesColumn(const Ref<UIButton>& addButton);

    std::function<void(int page)> chosen;
    std::function<void(int from, int to)> moved;
    std::function<void(int page)> deleted;
    std::function<Ref<UIMenu>(int page)> menu;

    void setPages(std::vector<Ref<EditorModel>> pages);
    void select(int page);

    void layoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

    int numberOfItems(UICollectionView&, int) override { return int(pages.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView& list, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath) override;
    Ref<UIView> footerForSection(UICollectionView&, int) override { return foot; }
    CGSize sizeForFooter(UICollectionView&, const UICollectionViewFlowLayout&, int) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    bool canMoveItem(UICollectionView&, IndexPath) override { return pages.size() > 1; }
    void moveItem(UICollectionView&, IndexPath from, IndexPath to) override;
    Ref<UIContextMenuConfiguration> contextMenuForItem(UICollectionView&, IndexPath item, CGPoint) override;
    bool shouldReceiveTouch(const UIGestureRecognizer&, const UITouch& touch) override;

private:
    void dragged(UIPanGestureRecognizer& pan);

    std::vector<Ref<EditorModel>> pages;
    const Ref<UICollectionView> list;
    const Ref<UIView> foot;
    const Ref<UIButton> addButton;
    // Where the page that is carried lay in the window.
    CGPoint place;
};
