/*
 * Narrows a list in two steps, from items by the filter to filtered, and from there by the search
 * text to searched, which the grid shows. A new filter runs both steps, typing only the second.
 * The search field belongs to the header, which other lists may use too; its delegate tells whose
 * search it holds, and configureHeader() takes it over. The keyboard only changes the bottom inset
 * of the grid.
 */
#include "Vantile/catalogue/BaseItemsView.h"

#include "Vantile/catalogue/EmptyListView.h"
#include "Vantile/catalogue/ExtendedBoundsFlowLayout.h"
#include "Vantile/catalogue/FilterMenu.h"
#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/NotificationCenter.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double gap = 8;

Ref<UICollectionViewFlowLayout> grid() {
    const auto layout = make<ExtendedBoundsFlowLayout>();
    layout->setMinimumInteritemSpacing(gap);
    layout->setMinimumLineSpacing(gap);
    return layout;
}

} // namespace

BaseItemsView::BaseItemsView()
    : ToolbarView(CGRect(0, 0, 100, 100))
    , collectionView(make<UICollectionView>(bounds(), grid()))
    , emptyView(make<EmptyListView>()) {
    collectionView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    collectionView->setBackgroundColor(UIColor::clear());
    collectionView->dataSource = this;
    collectionView->delegate = this;
    collectionView->keyboardDismissMode = UIScrollView::KeyboardDismissMode::interactive;
    collectionView->showsHorizontalScrollIndicator = false;
    collectionView->setClipsToBounds(false);
    collectionView->setContentInset({gap, gap, gap, gap});
    addSubview(collectionView);
    emptyView->setHidden(true);
    emptyView->pinToEdges();
    // Added after the grid, so that it lies over it.
    addSubview(emptyView);
    NotificationCenter::default_().addObserver(this, &BaseItemsView::keyboardWillShow,
                                               UIResponder::keyboardWillShowNotification);
    NotificationCenter::default_().addObserver(this, &BaseItemsView::keyboardWillHide,
                                               UIResponder::keyboardWillHideNotification);
}

BaseItemsView::~BaseItemsView() = default;

void BaseItemsView::setHeaderView(const Ref<ToolbarHeaderView>& header) {
    ToolbarView::setHeaderView(header);
    // updateFilterMenu() does nothing without a header, so a menu asked for earlier is made now.
    updateFilterMenu();
}

void BaseItemsView::configureHeader() {
    if (!headerView()) return;
    headerView()->filterButton->setHidden(false);
    UISearchBar& field = *headerView()->searchBar;
    field.setHidden(false);
    headerView()->setNeedsLayout();
    // What was sought in another list means nothing here.
    const bool isNew = field.delegate.lock().get() != this;
    field.delegate = this;
    // Configuring the same list again keeps its search. When the field comes from another list,
    // the text is cleared and the whole filtered list returns.
    if (isNew && (isSearching || isSought())) setSearchActive(false);
}

void BaseItemsView::applyCurrentFilter() {
    // Starts from items each time, so a wider filter brings back what a narrower one had removed.
    filtered = ItemModel::filter(items, currentFilter.filterName(), true);
    applySearch();
}

QString BaseItemsView::sought() const {
    return headerView() ? headerView()->searchBar->text() : QString();
}

void BaseItemsView::applySearch() {
    searched = ItemModel::filter(filtered, sought(), false);
    collectionView->reloadData();
    // Reloading drops the selection, so the mark is set again, without scrolling.
    if (currentItemIndexPath()) markCurrentItem();
    // Shown only when a search finds nothing; a filter that leaves nothing does not bring it up.
    emptyView->setHidden(!isSought() || !searched.empty());
}

// The order matters. The text is cleared before applySearch() reads it, and isSearching is already
// false when the field resigns, so that searchBarTextDidEndEditing() does not end the search a
// second time.
void BaseItemsView::setSearchActive(bool isActive) {
    if (!isActive && headerView()) headerView()->searchBar->setText({});
    isSearching = isActive;
    if (searchActivated) searchActivated(isActive);
    applySearch();
    if (!isActive && headerView()) headerView()->searchBar->resignFirstResponder();
}

void BaseItemsView::searchBarTextDidEndEditing(UISearchBar& bar) {
    // Leaving the field with a text in it keeps the search going.
    if (isSearching && bar.text().isEmpty()) setSearchActive(false);
}

void BaseItemsView::updateFilterMenu() {
    if (!filterItems || !headerView()) return;
    headerView()->filterButton->setSelected(currentFilter.kind != FilterItem::all);
    // The menu is built for one currentFilter and has to be made anew after each change. It holds
    // the list weakly, as it is kept by the header.
    headerView()->filterButton->setMenu(
        filterMenu(*filterItems, currentFilter,
                   weakly(this, [](BaseItemsView& self, const FilterItem& filter) { self.selectFilter(filter); })));
}

void BaseItemsView::selectFilter(const FilterItem& filter) {
    reportEvent(u"Search"_s, {{"Filter Used", filter.filterName().value_or(QString())}});
    // Set first, because both the list and the menu are made from it.
    currentFilter = filter;
    applyCurrentFilter();
    updateFilterMenu();
}

void BaseItemsView::reloadCurrentItem() {
    if (const auto current = currentItemIndexPath()) collectionView->reloadItems({*current});
    selectCurrentItem();
}

void BaseItemsView::selectCurrentItem() {
    // The list has loaded by then.
    DispatchQueue::main().async([self = Ref(this)] {
        // Looked up only now, since the items may have changed while this waited. The captured
        // reference keeps the view alive until then.
        const auto current = self->currentItemIndexPath();
        if (!current) return;
        const auto visible = self->collectionView->indexPathsForVisibleItems();
        const bool isSeen = std::find(visible.begin(), visible.end(), *current) != visible.end();
        // An item in sight is selected where it is; any other is scrolled to the top.
        self->collectionView->selectItem(current, !isSeen,
                                         isSeen ? ListView::ScrollPosition::none : ListView::ScrollPosition::top);
    });
}

void BaseItemsView::keyboardWillShow(const Notification& notification) {
    const CGRect* keyboard = notification.info<CGRect>(UIResponder::keyboardFrameEndUserInfoKey);
    if (!keyboard) return;
    // Both rectangles are in window coordinates. If the view reaches from 300 down to 800 and the
    // keyboard starts at 600, 200 are covered and the inset becomes 216; without overlap it is 16.
    const CGRect covered = convertTo(nullptr, bounds()).intersection(*keyboard);
    setBottomInset((covered.isNull() ? 0 : covered.height()) + 16);
}

void BaseItemsView::keyboardWillHide(const Notification&) {
    setBottomInset(0);
}

void BaseItemsView::setBottomInset(double inset) {
    // Starts from the present insets, so that the other three edges keep theirs.
    UIEdgeInsets insets = collectionView->contentInset();
    insets.bottom = inset;
    collectionView->setContentInset(insets);
}
