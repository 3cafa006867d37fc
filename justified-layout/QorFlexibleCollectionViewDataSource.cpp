/*
 * Works out the cell sizes of a justified grid and makes the collection view ask for them. Each
 * setter stores its value and ends in `refresh`. The view is held weakly: once it is gone, values
 * are still stored, but the sizes stay as they were.
 */
#include "justified-layout/QorFlexibleCollectionViewDataSource.h"

#include "platform/ui/UICollectionView.h"

QorFlexibleCollectionViewDataSource::QorFlexibleCollectionViewDataSource(const Ref<UICollectionView>& collectionView,
                                                                         const QString& cellIdentifier)
    : cellIdentifier(cellIdentifier)
    , collectionView(collectionView) {}

void QorFlexibleCollectionViewDataSource::setDataItems(std::vector<Ref<DataSourceItem>> next) {
    items = std::move(next);
    refresh();
}

void QorFlexibleCollectionViewDataSource::setMargin(const UIEdgeInsets& next) {
    insets = next;
    refresh();
}

void QorFlexibleCollectionViewDataSource::setSpacing(double next) {
    // In a view 320 wide a gap of 159 is kept, and one of 160 becomes 14.
    gap = next;
    // Before its first layout a view has no width, which says nothing about the gap.
    if (const auto view = collectionView.lock(); view && view->frame().width() > 0 && 2 * gap >= view->frame().width())
        gap = usualSpacing;
    refresh();
}

void QorFlexibleCollectionViewDataSource::setMaximumRowHeight(double next) {
    rowLimit = next;
    refresh();
}

void QorFlexibleCollectionViewDataSource::refresh() {
    const auto view = collectionView.lock();
    if (!view) return;
    view->setContentInset(insets);

    std::vector<CGSize> natural;
    for (const auto& item : items)
        natural.push_back(item->size());
    QorFlexibleLayout layout;
    layout.spacing = gap;
    const CGRect frame = view->frame();
    // A view 320 wide with insets of 25 leaves 270 for a row. The sizes must be in place before
    // the reload, which leads to questions about them.
    sizes = layout.justifiedRows(natural, frame.width() - insets.left - insets.right, rowLimit, frame.height()).sizes;
    view->reloadData();
}
