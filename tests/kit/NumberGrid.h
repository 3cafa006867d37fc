/*
 * Serves as data source and delegate of its own list, and keeps the order of the numbers and the
 * place of the last drop open for tests to read.
 */
#pragma once

#include "OrvaneKit/JyReorderableLayout.h"
#include "platform/ui/UICollectionView.h"

// Numbers in three columns, to be dragged about. The first one stays where it is.
class NumberGrid final : public UIView,
                         public UICollectionViewDelegate,
                         public UICollectionViewDataSource,
                         public JyReorderableLayoutDelegate {
public:
    explicit NumberGrid(int count);

    std::vector<int> numbers;
    // Stays -1 until a drag has ended.
    int droppedAt = -1;
    const Ref<UICollectionView> list;

private:
    int numberOfItems(UICollectionView&, int) override { return int(numbers.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    bool allowMove(IndexPath item) override { return item.item != 0; }
    // Together with allowMove this pins the first item: it cannot leave, and nothing can take its
    // place.
    bool canMove(IndexPath, IndexPath to) override { return to.item != 0; }
    void willMove(IndexPath from, IndexPath to) override;
    void didEndDragging(IndexPath item) override { droppedAt = item.item; }
};
