/*
 * prepare() works out every frame and the total size in one pass, and the other functions only
 * answer from those results. widthForItem must be set before a list with items is laid out.
 */
#include "Vantile/templates/UIHorizontalTagsCollectionViewLayout.h"

#include "platform/ui/UICollectionView.h"

void UIHorizontalTagsCollectionViewLayout::prepare() {
    UICollectionView& list = *collectionView();
    const double room = list.bounds().height() - list.contentInset().top - list.contentInset().bottom;
    // A room of 120 with 3 rows gives lines of 40; a padding of 4 leaves items 32 high.
    const double lineHeight = room / numberOfRows;
    std::vector<double> ends(std::size_t(numberOfRows), 0); // of the lines
    cache.clear();
    contentSize = {0, room};
    const int count = list.numberOfSections() == 0 ? 0 : list.numberOfItems(0);
    for (int i = 0; i < count; ++i) {
        const int line = i % numberOfRows;
        double& end = ends[std::size_t(line)];
        const double width = widthForItem(IndexPath(i));
        cache.push_back(
            {IndexPath(i), {end + cellPadding, line * lineHeight + cellPadding, width, lineHeight - 2 * cellPadding}});
        // With padding 4, an item 50 wide at x 4 ends its line at 58, and the next one there
        // begins at 62.
        end += width + 2 * cellPadding;
        contentSize.width = std::max(contentSize.width, end);
    }
}

CGSize UIHorizontalTagsCollectionViewLayout::collectionViewContentSize() const {
    return contentSize;
}

std::vector<UICollectionViewLayoutAttributes>
UIHorizontalTagsCollectionViewLayout::layoutAttributesForElements(const CGRect& rect) {
    std::vector<UICollectionViewLayoutAttributes> found;
    std::ranges::copy_if(cache, std::back_inserter(found),
                         [&](const auto& attributes) { return attributes.frame.intersects(rect); });
    return found;
}
