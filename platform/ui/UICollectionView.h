#pragma once

#include "platform/ui/ListView.h"
#include "platform/ui/UICollectionViewCell.h"
#include "platform/ui/UICollectionViewDragDrop.h"
#include "platform/ui/UICollectionViewFlowLayout.h"

class UILongPressGestureRecognizer;

class UICollectionViewDataSource {
public:
    virtual int numberOfSections(UICollectionView&) { return 1; }
    virtual int numberOfItems(UICollectionView&, int section) = 0;
    virtual Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) = 0;
    virtual Ref<UIView> headerForSection(UICollectionView&, int /*section*/) { return nullptr; }

protected:
    ~UICollectionViewDataSource() = default;
};

// Hears of items that will probably be needed soon, and of those that will not after all.
class UICollectionViewDataSourcePrefetching {
public:
    virtual void prefetchItems(UICollectionView&, const std::vector<IndexPath>& items) = 0;
    virtual void cancelPrefetchingForItems(UICollectionView&, const std::vector<IndexPath>&) {}

protected:
    ~UICollectionViewDataSourcePrefetching() = default;
};

class UICollectionViewDelegate : public virtual UIScrollViewDelegate {
public:
    // Of a finger on the item. With no it cannot be chosen by it either.
    virtual bool shouldHighlightItem(UICollectionView&, IndexPath) { return true; }
    virtual void didHighlightItem(UICollectionView&, IndexPath) {}
    virtual void didUnhighlightItem(UICollectionView&, IndexPath) {}
    virtual bool shouldSelectItem(UICollectionView&, IndexPath) { return true; }
    // By a tap, where several can be selected.
    virtual bool shouldDeselectItem(UICollectionView&, IndexPath) { return true; }
    // Again each time that a selected item is tapped, unless several can be selected.
    virtual void didSelectItem(UICollectionView&, IndexPath) {}
    virtual void didDeselectItem(UICollectionView&, IndexPath) {}
    virtual void willDisplayCell(UICollectionView&, UICollectionViewCell&, IndexPath) {}
    virtual Ref<UIContextMenuConfiguration> contextMenuForItem(UICollectionView&, IndexPath, CGPoint) {
        return nullptr;
    }
    // What a swipe to the left uncovers, from the right.
    virtual std::vector<UISwipeAction> swipeActionsForItem(UICollectionView&, IndexPath) { return {}; }
    // Where to scroll when items come and go or the layout changes.
    virtual CGPoint targetContentOffset(UICollectionView&, CGPoint proposed) { return proposed; }

    // For a flow layout.
    virtual CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout& layout, IndexPath) {
        return layout.itemSize();
    }
    virtual UIEdgeInsets insetForSection(UICollectionView&, const UICollectionViewFlowLayout& layout, int) {
        return layout.sectionInset();
    }
    virtual double minimumInteritemSpacing(UICollectionView&, const UICollectionViewFlowLayout& layout, int) {
        return layout.minimumInteritemSpacing();
    }
    virtual double minimumLineSpacing(UICollectionView&, const UICollectionViewFlowLayout& layout, int) {
        return layout.minimumLineSpacing();
    }
    virtual CGSize sizeForHeader(UICollectionView&, const UICollectionViewFlowLayout& layout, int) {
        return layout.headerReferenceSize();
    }

protected:
    ~UICollectionViewDelegate() = default;
};

// Shows many items, each in a cell, as its layout places them. The delegate is that of the scroll view.
class UICollectionView : public ListView {
public:
    UICollectionView(const CGRect& frame, const Ref<UICollectionViewLayout>& layout);
    ~UICollectionView() override;

    Weak<UICollectionViewDataSource> dataSource;
    Weak<UICollectionViewDataSourcePrefetching> prefetchDataSource;
    // What `delegate` is, if it answers for collections.
    Ref<UICollectionViewDelegate> collectionDelegate() const;

    const Ref<UICollectionViewLayout>& collectionViewLayout() const { return layout; }

    // With a delegate for dragging, a hold lifts an item. It can be put down in the same section.
    Weak<UICollectionViewDragDelegate> dragDelegate;
    Weak<UICollectionViewDropDelegate> dropDelegate;
    bool dragInteractionEnabled = true;
    bool hasActiveDrag() const { return draggedObject != nullptr; }

    void layoutSubviews() override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;

protected:
    int askNumberOfSections() override;
    int askNumberOfItems(int section) override;
    Ref<ListCell> askForCell(IndexPath item) override;
    Ref<UIView> askForSectionView(const ListElement& element) override;
    CGSize arrange() override;
    std::vector<ListElement> elementsIn(const CGRect& rect) override;
    CGRect frameOfPlace(IndexPath place) override;
    bool mustArrangeFor(CGSize before, CGSize now) const override;
    CGPoint offsetAfterChange(CGPoint proposed) override;
    void willDisplay(ListCell& cell, IndexPath item) override;
    bool mayHighlight(IndexPath item) override;
    void didHighlight(IndexPath item, bool isHighlighted) override;
    std::optional<IndexPath> willSelect(IndexPath item) override;
    std::optional<IndexPath> willDeselect(IndexPath item) override;
    void didSelect(IndexPath item) override;
    void didDeselect(IndexPath item) override;
    Ref<UIContextMenuConfiguration> menuFor(IndexPath item, CGPoint place) override;
    std::vector<UISwipeAction> swipeActionsFor(IndexPath item) override;
    void carriedItemMoved() override;

private:
    friend class UICollectionViewLayout;
    void held(UILongPressGestureRecognizer& recognizer);
    void drop(bool isLetGo);
    void prefetch();

    const Ref<UICollectionViewLayout> layout;
    const Ref<UILongPressGestureRecognizer> hold;
    Ref<Object> draggedObject;
    std::optional<IndexPath> destination;
    UIDropOperation operation = UIDropOperation::cancel;
    std::set<IndexPath> prefetched;
};
