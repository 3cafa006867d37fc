/*
 * Styles tables and collection views in chains of calls. The shared base works on what both kinds
 * of list have, and the two derived classes add the rest; the row methods of tables forward to the
 * item methods of the base. A step passes a setter with its arguments, or a closure that writes a
 * field, to `with`, and returns a `Style` so that further steps can follow. Order matters where
 * the list asks its data source: register cells and set the source before reloading, and change
 * the data before inserting, deleting or moving.
 */
#pragma once

#include "OrvaneKit/ViewStyle.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UITableView.h"

namespace styling {

// What tables and collection views have in common. An item of a table is a row.
template <class Style>
class ListStyle : public ViewStyle<Style> {
public:
    // Cells are later asked for by this identifier, so both spellings must agree. The closure
    // captures by reference and thus relies on `with` running it before it returns.
    template <class Cell>
    Style registerCell(const QString& identifier) const {
        return this->with([&](ListView& list) { list.registerCell<Cell>(identifier); });
    }
    // A header or footer.
    template <class View>
    Style registerSupplementary(const QString& kind, const QString& identifier) const {
        // Kind and identifier both belong to the registration, so the same pair must be used when
        // the view is asked for.
        return this->with([&](ListView& list) { list.registerSupplementary<View>(kind, identifier); });
    }
    template <class Delegate>
    Style delegate(Delegate* delegate) const {
        // The pointer keeps its own class until the assignment, which compiles only if that class
        // fits what the list takes as its delegate.
        return this->with([delegate](ListView& list) { list.delegate = delegate; });
    }
    template <class DataSource>
    Style dataSource(DataSource* source) const {
        // `auto` leaves the list in whatever class `with` passes, so the field is looked up there
        // and not in `ListView`.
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
        // The optional goes through unchanged, so clearing the selection and choosing an item take
        // the same path.
        return this->with(&ListView::selectItem, item, animated, position);
    }
    Style deselectItem(IndexPath item) const { return this->with(&ListView::deselectItem, item); }

    // Behind the items, wherever they scroll.
    Style backgroundView(const Ref<UIView>& view) const { return this->with(&ListView::setBackgroundView, view); }
    // Whether items light up only a moment after the finger has come.
    Style delaysContentTouches(bool delays) const {
        return this->with([delays](ListView& list) { list.delaysContentTouches = delays; });
    }
    Style remembersLastFocusedIndexPath(bool remembers) const {
        return this->with([remembers](ListView& list) { list.remembersLastFocusedIndexPath = remembers; });
    }
    Style scrollEnabled(bool isEnabled) const { return this->with(&ListView::setScrollEnabled, isEnabled); }
    Style showsVerticalScrollIndicator(bool shows) const {
        return this->with([shows](ListView& list) { list.showsVerticalScrollIndicator = shows; });
    }
    Style scrollToItem(IndexPath item, ListView::ScrollPosition position, bool animated) const {
        return this->with(&ListView::scrollToItem, item, position, animated);
    }

    // Names no places, unlike the steps that insert or delete, so it suits data that changed as a
    // whole.
    Style reloadData() const { return this->with(&ListView::reloadData); }
    Style performBatchUpdates(const std::function<void()>& changes,
                              const std::function<void(bool finished)>& completion = {}) const {
        // Without a completion an empty function is passed on. Changes that belong together go
        // into one `changes`, so that the list compares its counts with the data source after the
        // last of them and not in between.
        return this->with(&ListView::performBatchUpdates, changes, completion);
    }
    // The data source has changed before.
    Style insertItems(const std::vector<IndexPath>& items,
                      ListView::ItemAnimation animation = ListView::ItemAnimation::fade) const {
        // With three items in section 0, the fourth element is added to the data first, then item
        // 3 of section 0 is inserted. In the other order the counts of the list and its source
        // would disagree.
        return this->with(&ListView::insertItems, items, animation);
    }
    Style deleteItems(const std::vector<IndexPath>& items) const { return this->with(&ListView::deleteItems, items); }
    Style reloadItems(const std::vector<IndexPath>& items) const { return this->with(&ListView::reloadItems, items); }
    // The data has to be in the new order already: moving item 0 to 2 turns A, B, C into B, C, A.
    Style moveItem(IndexPath from, IndexPath to) const { return this->with(&ListView::moveItem, from, to); }
    // A set names a section once, even if the caller wrote it twice.
    Style insertSections(const std::set<int>& sections) const {
        return this->with(&ListView::insertSections, sections);
    }
    Style deleteSections(const std::set<int>& sections) const {
        return this->with(&ListView::deleteSections, sections);
    }
    Style reloadSections(const std::set<int>& sections) const {
        return this->with(&ListView::reloadSections, sections);
    }
    Style moveSection(int from, int to) const { return this->with(&ListView::moveSection, from, to); }
};

// Hands its own `Style` on to `ListStyle`, so shared steps return the same class and can be mixed
// with those below in one chain.
template <class Style>
class CollectionViewStyle : public ListStyle<Style> {
public:
    Style collectionViewLayout(const Ref<UICollectionViewLayout>& layout) const {
        // Takes the same way as the animated change, but with no animation and no completion.
        return setCollectionViewLayout(layout, false);
    }
    // The items go to their new places.
    Style setCollectionViewLayout(const Ref<UICollectionViewLayout>& layout, bool animated,
                                  const std::function<void(bool finished)>& completion = {}) const {
        return this->with(&UICollectionView::setCollectionViewLayout, layout, animated, completion);
    }
    Style prefetchingEnabled(bool isEnabled) const {
        // Written as a field, so a closure takes the place of the method pointer that is used for
        // setters.
        return this->with([isEnabled](UICollectionView& view) { view.isPrefetchingEnabled = isEnabled; });
    }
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

    // How soon the others make room for an item that is moved.
    Style reorderingCadence(UICollectionView::ReorderingCadence cadence) const {
        return this->with([cadence](UICollectionView& view) { view.reorderingCadence = cadence; });
    }
    // Meant for the time between the start of a move on the view and its end or cancellation.
    Style updateInteractiveMovementTargetPosition(CGPoint position) const {
        return this->with(&UICollectionView::updateInteractiveMovementTargetPosition, position);
    }
    // Leaves the item at its new place, whereas cancelling sends it back to where it came from.
    Style endInteractiveMovement() const { return this->with(&UICollectionView::endInteractiveMovement); }
    Style cancelInteractiveMovement() const { return this->with(&UICollectionView::cancelInteractiveMovement); }
};

template <class Style>
class TableViewStyle : public ListStyle<Style> {
public:
    Style rowHeight(double height) const { return this->with(&UITableView::setRowHeight, height); }
    Style sectionHeaderHeight(double height) const { return this->with(&UITableView::setSectionHeaderHeight, height); }
    Style sectionFooterHeight(double height) const { return this->with(&UITableView::setSectionFooterHeight, height); }
    // Count until the real heights are needed.
    Style estimatedRowHeight(double height) const { return this->with(&UITableView::setEstimatedRowHeight, height); }
    Style estimatedSectionHeaderHeight(double height) const {
        return this->with(&UITableView::setEstimatedSectionHeaderHeight, height);
    }
    Style estimatedSectionFooterHeight(double height) const {
        return this->with(&UITableView::setEstimatedSectionFooterHeight, height);
    }

    enum class SeparatorStyle { none, singleLine };
    // Whatever is not `none` shows the line. Colour and inset stay as they are, so a hidden line
    // comes back looking the same.
    Style separatorStyle(SeparatorStyle style) const {
        return onSeparator([style](UITableViewSeparator& line) { line.isShown = style != SeparatorStyle::none; });
    }
    Style separatorColor(const UIColor& color) const {
        return onSeparator([&](UITableViewSeparator& line) { line.color = color; });
    }
    Style separatorInset(const UIEdgeInsets& inset) const {
        return onSeparator([&](UITableViewSeparator& line) { line.inset = inset; });
    }

    // Above the first and below the last section. They scroll along.
    Style tableHeaderView(const Ref<UIView>& view) const { return this->with(&UITableView::setTableHeaderView, view); }
    Style tableFooterView(const Ref<UIView>& view) const { return this->with(&UITableView::setTableFooterView, view); }

    Style editing(bool isEditing) const { return setEditing(isEditing, false); }
    Style setEditing(bool isEditing, bool animated) const {
        return this->with(&UITableView::setEditing, isEditing, animated);
    }
    Style allowsSelectionDuringEditing(bool allows) const {
        return this->with([allows](UITableView& table) { table.allowsSelectionDuringEditing = allows; });
    }
    Style allowsMultipleSelectionDuringEditing(bool allows) const {
        return this->with(&UITableView::setAllowsMultipleSelectionDuringEditing, allows);
    }

    // Rows are items.
    Style selectRow(std::optional<IndexPath> row, bool animated,
                    ListView::ScrollPosition position = ListView::ScrollPosition::none) const {
        // `this->` is needed here too: the base depends on `Style`, so the bare name would not be
        // looked up in it.
        return this->selectItem(row, animated, position);
    }
    Style deselectRow(IndexPath row) const { return this->deselectItem(row); }
    Style scrollToRow(IndexPath row, ListView::ScrollPosition position, bool animated) const {
        return this->scrollToItem(row, position, animated);
    }
    Style scrollToNearestSelectedRow(ListView::ScrollPosition position, bool animated) const {
        return this->with(&UITableView::scrollToNearestSelectedRow, position, animated);
    }
    Style insertRows(const std::vector<IndexPath>& rows,
                     ListView::ItemAnimation animation = ListView::ItemAnimation::fade) const {
        // The default of `fade` is repeated from `insertItems` and passed on explicitly, so a new
        // default there would not reach tables.
        return this->insertItems(rows, animation);
    }
    Style deleteRows(const std::vector<IndexPath>& rows) const { return this->deleteItems(rows); }
    Style reloadRows(const std::vector<IndexPath>& rows) const { return this->reloadItems(rows); }
    Style moveRow(IndexPath from, IndexPath to) const { return this->moveItem(from, to); }

    // The titles at the right edge. Tables with fewer rows have none.
    Style sectionIndexColor(const std::optional<UIColor>& color) const {
        return this->with(&UITableView::setSectionIndexColor, color);
    }
    Style sectionIndexBackgroundColor(const UIColor& color) const {
        return this->with(&UITableView::setSectionIndexBackgroundColor, color);
    }
    Style sectionIndexTrackingBackgroundColor(const std::optional<UIColor>& color) const {
        return this->with(&UITableView::setSectionIndexTrackingBackgroundColor, color);
    }
    // With a count of 20, a table of 19 rows shows no titles and one of 20 does.
    Style sectionIndexMinimumDisplayRowCount(int count) const {
        return this->with(&UITableView::setSectionIndexMinimumDisplayRowCount, count);
    }
    Style reloadSectionIndexTitles() const { return this->with(&ListView::reloadSectionIndexTitles); }

private:
    template <class Change>
    Style onSeparator(const Change& change) const {
        // Visibility, colour and inset sit in one value. It is read, changed in one part and set
        // again as a whole, so the other parts survive; a fresh value would lose them. A colour
        // given after an inset, for example, leaves the inset alone.
        return this->with([&](UITableView& table) {
            UITableViewSeparator line = table.separator();
            change(line);
            table.setSeparator(line);
        });
    }
};

} // namespace styling
