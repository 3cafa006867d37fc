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
    // Above and below its items, if they have a size there.
    virtual Ref<UIView> headerForSection(UICollectionView&, int /*section*/) { return nullptr; }
    virtual Ref<UIView> footerForSection(UICollectionView&, int /*section*/) { return nullptr; }

    // A hold lifts the item, and the others make room for it. Once it is let go the data change.
    virtual bool canMoveItem(UICollectionView&, IndexPath) { return false; }
    virtual void moveItem(UICollectionView&, IndexPath /*from*/, IndexPath /*to*/) {}

    // Short titles in a strip at the right edge. A finger on one goes to its item.
    virtual QStringList indexTitles(UICollectionView&) { return {}; }
    virtual IndexPath indexPathForIndexTitle(UICollectionView&, const QString& /*title*/, int index) {
        return IndexPath(0, index);
    }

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
    virtual void didEndDisplayingCell(UICollectionView&, UICollectionViewCell&, IndexPath) {}
    // A header or footer, by its kind.
    virtual void willDisplaySupplementaryView(UICollectionView&, UIView&, const QString& /*kind*/, int /*section*/) {}
    virtual void didEndDisplayingSupplementaryView(UICollectionView&, UIView&, const QString& /*kind*/,
                                                   int /*section*/) {}
    virtual Ref<UIContextMenuConfiguration> contextMenuForItem(UICollectionView&, IndexPath, CGPoint) {
        return nullptr;
    }
    // What a swipe to the left uncovers, from the right.
    virtual std::vector<UISwipeAction> swipeActionsForItem(UICollectionView&, IndexPath) { return {}; }
    // Where to scroll when items come and go or the layout changes.
    virtual CGPoint targetContentOffset(UICollectionView&, CGPoint proposed) { return proposed; }
    // Where an item that is carried about would be put down.
    virtual IndexPath targetForMove(UICollectionView&, IndexPath /*from*/, IndexPath proposed) { return proposed; }

    // The way of the keys through the items. None is outside of the view.
    virtual bool canFocusItem(UICollectionView&, IndexPath) { return true; }
    virtual bool shouldUpdateFocus(UICollectionView&, std::optional<IndexPath> /*from*/,
                                   std::optional<IndexPath> /*to*/) {
        return true;
    }
    virtual void didUpdateFocus(UICollectionView&, std::optional<IndexPath> /*from*/, std::optional<IndexPath> /*to*/) {
    }
    virtual std::optional<IndexPath> indexPathForPreferredFocusedView(UICollectionView&) { return std::nullopt; }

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
    virtual CGSize sizeForFooter(UICollectionView&, const UICollectionViewFlowLayout& layout, int) {
        return layout.footerReferenceSize();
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

    static const QString elementKindSectionHeader, elementKindSectionFooter;

    const Ref<UICollectionViewLayout>& collectionViewLayout() const { return layout; }
    // The items go to their new places.
    void setCollectionViewLayout(const Ref<UICollectionViewLayout>& next, bool animated = false,
                                 std::function<void(bool finished)> completion = {});

    // Whether the data source for prefetching is told anything.
    bool isPrefetchingEnabled = true;

    // With a delegate for dragging, a hold lifts an item. It can be put down in the same section.
    Weak<UICollectionViewDragDelegate> dragDelegate;
    Weak<UICollectionViewDropDelegate> dropDelegate;
    bool dragInteractionEnabled = true;
    bool hasActiveDrag() const { return draggedObject != nullptr; }

    // Without that delegate, the data source says which items can be moved. How soon the others make room: at once, or
    // when the item has stayed over a place for a moment.
    enum class ReorderingCadence { immediate, fast, slow };
    ReorderingCadence reorderingCadence = ReorderingCadence::immediate;
    // Moves an item for a gesture of somebody else. Places are in the points of the view.
    bool beginInteractiveMovementForItem(IndexPath item);
    void updateInteractiveMovementTargetPosition(CGPoint position);
    void endInteractiveMovement();
    void cancelInteractiveMovement();

    void layoutSubviews() override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;

protected:
    int askNumberOfSections() override;
    int askNumberOfItems(int section) override;
    Ref<ListCell> askForCell(IndexPath item) override;
    Ref<UIView> askForSectionView(const ListElement& element) override;
    QStringList askForIndexTitles() override;
    void goToIndexTitle(int number) override;
    CGSize arrange() override;
    std::vector<ListElement> elementsIn(const CGRect& rect) override;
    CGRect frameOfPlace(IndexPath place) override;
    bool mustArrangeFor(CGSize before, CGSize now) const override;
    CGPoint offsetAfterChange(CGPoint proposed) override;
    void willDisplay(ListCell& cell, IndexPath item) override;
    void didEndDisplaying(ListCell& cell, IndexPath item) override;
    void willDisplaySectionView(UIView& view, ListElement::Kind kind, int section) override;
    void didEndDisplayingSectionView(UIView& view, ListElement::Kind kind, int section) override;
    bool mayHighlight(IndexPath item) override;
    void didHighlight(IndexPath item, bool isHighlighted) override;
    std::optional<IndexPath> willSelect(IndexPath item) override;
    std::optional<IndexPath> willDeselect(IndexPath item) override;
    void didSelect(IndexPath item) override;
    void didDeselect(IndexPath item) override;
    Ref<UIContextMenuConfiguration> menuFor(IndexPath item, CGPoint place) override;
    std::vector<UISwipeAction> swipeActionsFor(IndexPath item) override;
    bool mayFocus(IndexPath item) override;
    bool mayMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) override;
    void didMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) override;
    std::optional<IndexPath> preferredFocus() override;
    void carriedItemMoved() override;

private:
    friend class UICollectionViewLayout;
    void held(UILongPressGestureRecognizer& recognizer);
    void drop(bool isLetGo);
    std::optional<IndexPath> placeAt(CGPoint location);
    void propose(IndexPath place);
    void finishMovement(bool isLetGo);
    void prefetch();

    Ref<UICollectionViewLayout> layout;
    const Ref<UILongPressGestureRecognizer> hold;
    Ref<Object> draggedObject;
    std::optional<IndexPath> destination;
    UIDropOperation operation = UIDropOperation::cancel;
    // Where an item that only changes its place would be put down.
    std::optional<IndexPath> target;
    unsigned proposals = 0;
    std::set<IndexPath> prefetched;
};
