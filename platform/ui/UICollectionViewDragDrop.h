#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/ui/IndexPath.h"

#include <optional>

class UICollectionView;

// Says which items a person may carry away after a hold.
class UICollectionViewDragDelegate {
public:
    // What the item stands for, which the drop gets. None stays where it is.
    virtual Ref<Object> objectForBeginningDrag(UICollectionView&, IndexPath item) = 0;

protected:
    ~UICollectionViewDragDelegate() = default;
};

enum class UIDropOperation {
    // Nothing happens.
    cancel,
    forbidden,
    move
};

// An item that was let go of.
class UICollectionViewDropCoordinator {
public:
    UICollectionViewDropCoordinator(const Ref<Object>& localObject, IndexPath source,
                                    std::optional<IndexPath> destination)
        : localObject(localObject)
        , sourceIndexPath(source)
        , destinationIndexPath(destination) {}

    const Ref<Object> localObject;
    const IndexPath sourceIndexPath;
    const std::optional<IndexPath> destinationIndexPath;

    // The carried picture glides to where the item is now. Otherwise it goes back.
    void drop(IndexPath to) { dropped = to; }
    const std::optional<IndexPath>& droppedTo() const { return dropped; }

private:
    std::optional<IndexPath> dropped;
};

class UICollectionViewDropDelegate {
public:
    // Asked for each movement. The destination is the place below the finger.
    virtual UIDropOperation dropOperation(UICollectionView&, CGPoint location,
                                          std::optional<IndexPath> destination) = 0;
    // Changes the data, and the view in a batch.
    virtual void performDrop(UICollectionView&, UICollectionViewDropCoordinator& coordinator) = 0;

protected:
    ~UICollectionViewDropDelegate() = default;
};
