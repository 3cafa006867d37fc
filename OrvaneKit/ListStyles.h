#pragma once

#include "OrvaneKit/ViewStyle.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UITableView.h"

namespace styling {

// What tables and collection views have in common. An item of a table is a row.
template <class Style>
class ListStyle : public ViewStyle<Style> {
public:
    template <class Cell>
    Style registerCell(const QString& identifier) const {
        return this->with([&](ListView& list) { list.registerCell<Cell>(identifier); });
    }
    template <class Delegate>
    Style delegate(Delegate* delegate) const {
        return this->with([delegate](ListView& list) { list.delegate = delegate; });
    }
    template <class DataSource>
    Style dataSource(DataSource* source) const {
        return this->with([source](auto& list) { list.dataSource = source; });
    }

    Style allowsSelection(bool allows) const {
        return this->with([allows](ListView& list) { list.allowsSelection = allows; });
    }
    Style allowsMultipleSelection(bool allows) const {
        return this->with([allows](ListView& list) { list.allowsMultipleSelection = allows; });
    }
    // None deselects everything.
    Style selectItem(std::optional<IndexPath> item, bool animated,
                     ListView::ScrollPosition position = ListView::ScrollPosition::none) const {
        return this->with(&ListView::selectItem, item, animated, position);
    }
    Style deselectItem(IndexPath item) const { return this->with(&ListView::deselectItem, item); }

    Style scrollEnabled(bool isEnabled) const { return this->with(&ListView::setScrollEnabled, isEnabled); }
    Style showsVerticalScrollIndicator(bool shows) const {
        return this->with([shows](ListView& list) { list.showsVerticalScrollIndicator = shows; });
    }
    Style scrollToItem(IndexPath item, ListView::ScrollPosition position, bool animated) const {
        return this->with(&ListView::scrollToItem, item, position, animated);
    }

    Style reloadData() const { return this->with(&ListView::reloadData); }
    Style performBatchUpdates(const std::function<void()>& changes,
                              const std::function<void(bool finished)>& completion = {}) const {
        return this->with(&ListView::performBatchUpdates, changes, completion);
    }
};

template <class Style>
class CollectionViewStyle : public ListStyle<Style> {
public:
    template <class Source>
    Style prefetchDataSource(Source* source) const {
        return this->with([source](UICollectionView& view) { view.prefetchDataSource = source; });
    }
    template <class Delegate>
    Style dragDelegate(Delegate* delegate) const {
        return this->with([delegate](UICollectionView& view) { view.dragDelegate = delegate; });
    }
    template <class Delegate>
    Style dropDelegate(Delegate* delegate) const {
        return this->with([delegate](UICollectionView& view) { view.dropDelegate = delegate; });
    }
    Style dragInteractionEnabled(bool isEnabled) const {
        return this->with([isEnabled](UICollectionView& view) { view.dragInteractionEnabled = isEnabled; });
    }
};

template <class Style>
class TableViewStyle : public ListStyle<Style> {
public:
    Style rowHeight(double height) const { return this->with(&UITableView::setRowHeight, height); }
    Style editing(bool isEditing) const { return this->with(&UITableView::setEditing, isEditing); }
    Style allowsSelectionDuringEditing(bool allows) const {
        return this->with([allows](UITableView& table) { table.allowsSelectionDuringEditing = allows; });
    }
};

} // namespace styling
