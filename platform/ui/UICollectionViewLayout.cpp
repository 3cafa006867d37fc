/*
 * Looks up a single item by searching the whole layout, and hands an invalidation to the view, if
 * there is one.
 */
#include "platform/ui/UICollectionViewLayout.h"

#include "platform/ui/UICollectionView.h"

#include <algorithm>

UICollectionViewLayoutAttributes UICollectionViewLayout::layoutAttributesForItem(IndexPath item) {
    const auto all = layoutAttributesForElements(CGRect::infinite());
    const auto found = std::find_if(all.begin(), all.end(), [&](const auto& each) {
        // Headers and footers have index paths too, so the kind must match.
        return each.kind == ListElement::Kind::cell && each.indexPath == item;
    });
    return found == all.end() ? UICollectionViewLayoutAttributes{item, {}} : *found;
}

void UICollectionViewLayout::invalidateLayout() {
    if (view) view->setNeedsArrangement();
}
