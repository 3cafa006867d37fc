#pragma once

#include "platform/ui/UICollectionViewFlowLayout.h"
#include "platform/ui/UIGestureRecognizer.h"

#include <optional>

class CADisplayLink;
class UILongPressGestureRecognizer;
class UIPanGestureRecognizer;
class UIView;

// Implemented by the delegate of the collection view, if it wants to have a say.
class JyReorderableLayoutDelegate {
public:
    virtual bool allowMove(IndexPath /*item*/) { return true; }
    virtual bool canMove(IndexPath /*from*/, IndexPath /*to*/) { return true; }
    // Each time that the item comes to another place. The data change in the first call.
    virtual void willMove(IndexPath /*from*/, IndexPath /*to*/) {}
    virtual void didMove(IndexPath /*from*/, IndexPath /*to*/) {}

    virtual void willBeginDragging(IndexPath) {}
    virtual void didBeginDragging(IndexPath) {}
    virtual void willEndDragging(IndexPath) {}
    virtual void didEndDragging(IndexPath) {}

protected:
    ~JyReorderableLayoutDelegate() = default;
};

// The same for its data source.
class JyReorderableLayoutDataSource {
public:
    // Of the place that the dragged item has left.
    virtual double reorderingItemAlpha(int /*section*/) { return 0; }
    // So near to an edge, less the padding, the list scrolls: the nearer, the faster, up to a speed in points a
    // picture.
    virtual UIEdgeInsets scrollTriggerEdgeInsets() { return {100, 100, 100, 100}; }
    virtual UIEdgeInsets scrollTriggerPadding() { return {}; }
    virtual double scrollSpeedValue() { return 10; }

protected:
    ~JyReorderableLayoutDataSource() = default;
};

// Lines whose items can be taken by a long press and dragged to another place, while the others make room.
class JyReorderableLayout final : public UICollectionViewFlowLayout, public UIGestureRecognizerDelegate {
public:
    ~JyReorderableLayout() override;

    // For lists whose data source does not answer.
    UIEdgeInsets trigerInsets{100, 100, 100, 100};
    UIEdgeInsets trigerPadding;
    double scrollSpeedValue = 10;

    // Puts the item down where it is by now.
    void cancelDrag();

    void didMoveToCollectionView() override;
    void willLeaveCollectionView() override;
    std::vector<UICollectionViewLayoutAttributes> layoutAttributesForElements(const CGRect& rect) override;

    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;
    bool shouldRecognizeSimultaneously(const UIGestureRecognizer& one, const UIGestureRecognizer& other) override;

private:
    JyReorderableLayoutDelegate& delegate() const;
    // None if the data source has no opinion.
    JyReorderableLayoutDataSource* dataSource() const;
    bool isVertical() const { return scrollDirection() == ScrollDirection::vertical; }

    void held(UILongPressGestureRecognizer& recognizer);
    void panned(UIPanGestureRecognizer& recognizer);
    void lift(IndexPath item);
    void moveItemIfNeeded();
    void scrollIfNeeded();
    void scroll();
    // Towards the end if positive.
    double scrollRate() const;
    void stopScrolling();

    Ref<UILongPressGestureRecognizer> longPress;
    Ref<UIPanGestureRecognizer> pan;
    // What the finger drags, and where it was taken.
    Ref<UIView> floating;
    CGPoint taken, translation;
    std::optional<IndexPath> dragged;
    Ref<CADisplayLink> link;
};
