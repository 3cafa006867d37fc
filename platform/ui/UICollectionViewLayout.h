#pragma once

#include "platform/foundation/Object.h"
#include "platform/ui/ListElement.h"

#include <vector>

class UICollectionView;

using UICollectionViewLayoutAttributes = ListElement;

// Decides where the items of a collection view lie.
class UICollectionViewLayout : public Object {
public:
    // Before the other questions, each time that the items or the room for them have changed.
    virtual void prepare() {}
    virtual CGSize collectionViewContentSize() const = 0;
    // Whatever is answered gets a cell, also beyond the rectangle.
    virtual std::vector<UICollectionViewLayoutAttributes> layoutAttributesForElements(const CGRect& rect) = 0;
    virtual UICollectionViewLayoutAttributes layoutAttributesForItem(IndexPath item);
    virtual bool shouldInvalidateLayout(CGSize /*before*/, CGSize /*now*/) const { return true; }
    // `collectionView` is there from now on.
    virtual void didMoveToCollectionView() {}
    // Another layout takes its place.
    virtual void willLeaveCollectionView() {}

    void invalidateLayout();
    UICollectionView* collectionView() const { return view; }

private:
    friend class UICollectionView;
    UICollectionView* view = nullptr;
};
