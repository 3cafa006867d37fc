#pragma once

#include "justified-layout/DataSourceItem.h"
#include "justified-layout/QorFlexibleLayout.h"

#include <QString>

class UICollectionView;

// Keeps the items of a justified grid and the sizes of their cells. The screen that owns the collection view answers
// its questions, and finds the answers here.
class QorFlexibleCollectionViewDataSource : public Object {
public:
    QorFlexibleCollectionViewDataSource(const Ref<UICollectionView>& collectionView, const QString& cellIdentifier);

    const QString cellIdentifier;

    // Each change works out the sizes anew and reloads the collection view.
    const std::vector<Ref<DataSourceItem>>& dataItems() const { return items; }
    void setDataItems(std::vector<Ref<DataSourceItem>> next);
    // Around all items.
    const UIEdgeInsets& margin() const { return insets; }
    void setMargin(const UIEdgeInsets& next);
    // Between them. A gap for which the view is too narrow becomes the usual one.
    double spacing() const { return gap; }
    void setSpacing(double next);
    double maximumRowHeight() const { return rowLimit; }
    void setMaximumRowHeight(double next);

    // One for each item. They hold for the width that the collection view had.
    const std::vector<CGSize>& cellSizes() const { return sizes; }
    void refresh();

private:
    static constexpr double usualSpacing = 14;

    Weak<UICollectionView> collectionView;
    std::vector<Ref<DataSourceItem>> items;
    UIEdgeInsets insets{25, 25, 25, 25};
    double gap = usualSpacing;
    double rowLimit = 300;
    std::vector<CGSize> sizes;
};
