#pragma once

#include "platform/ui/UICollectionViewFlowLayout.h"

// Lets cells be made a little before they come into sight, so that their pictures are there by then.
class ExtendedBoundsFlowLayout final : public UICollectionViewFlowLayout {
public:
    double extraPreloadDistance = 300;

    std::vector<UICollectionViewLayoutAttributes> layoutAttributesForElements(const CGRect& rect) override {
        return UICollectionViewFlowLayout::layoutAttributesForElements(rect.insetBy(0, -extraPreloadDistance));
    }
};
