#pragma once

#include "platform/ui/UICollectionViewLayout.h"

#include <functional>

// Items of different widths in a few lines that scroll sideways together. They fill the lines in turn, and each line is
// packed from the left.
class UIHorizontalTagsCollectionViewLayout final : public UICollectionViewLayout {
public:
    // How wide an item's content is.
    std::function<double(IndexPath item)> widthForItem;
    int numberOfRows = 3;
    double cellPadding = 4;

    void prepare() override;
    CGSize collectionViewContentSize() const override;
    std::vector<UICollectionViewLayoutAttributes> layoutAttributesForElements(const CGRect& rect) override;

private:
    std::vector<UICollectionViewLayoutAttributes> cache;
    CGSize contentSize;
};
