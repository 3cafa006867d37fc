#include "platform/ui/UICollectionView.h"

#include "platform/ui/CarriedItem.h"
#include "platform/ui/UILongPressGestureRecognizer.h"

#include <algorithm>

namespace {

constexpr double holdBeforeDrag = 0.3;

} // namespace

UICollectionView::UICollectionView(const CGRect& frame, const Ref<UICollectionViewLayout>& layout)
    : ListView(frame)
    , layout(layout)
    , hold(make<UILongPressGestureRecognizer>(this, &UICollectionView::held)) {
    layout->view = this;
    hold->minimumPressDuration = holdBeforeDrag;
    addGestureRecognizer(hold);
    layout->didMoveToCollectionView();
}

UICollectionView::~UICollectionView() {
    layout->view = nullptr;
}

Ref<UICollectionViewDelegate> UICollectionView::collectionDelegate() const {
    return as<UICollectionViewDelegate>(delegate.lock());
}

// Contents

int UICollectionView::askNumberOfSections() {
    // The places may stand for other items now.
    prefetched.clear();
    const auto asked = dataSource.lock();
    return asked ? asked->numberOfSections(*this) : 0;
}

int UICollectionView::askNumberOfItems(int section) {
    const auto asked = dataSource.lock();
    return asked ? asked->numberOfItems(*this, section) : 0;
}

Ref<ListCell> UICollectionView::askForCell(IndexPath item) {
    const auto asked = dataSource.lock();
    return asked ? asked->cellForItem(*this, item) : nullptr;
}

Ref<UIView> UICollectionView::askForSectionView(const ListElement& element) {
    const auto asked = dataSource.lock();
    return asked ? asked->headerForSection(*this, element.indexPath.section) : nullptr;
}

CGSize UICollectionView::arrange() {
    layout->prepare();
    return layout->collectionViewContentSize();
}

std::vector<ListElement> UICollectionView::elementsIn(const CGRect& rect) {
    return layout->layoutAttributesForElements(rect);
}

CGRect UICollectionView::frameOfPlace(IndexPath place) {
    return layout->layoutAttributesForItem(place).frame;
}

bool UICollectionView::mustArrangeFor(CGSize before, CGSize now) const {
    return layout->shouldInvalidateLayout(before, now);
}

CGPoint UICollectionView::offsetAfterChange(CGPoint proposed) {
    const auto asked = collectionDelegate();
    return asked ? asked->targetContentOffset(*this, proposed) : proposed;
}

void UICollectionView::willDisplay(ListCell& cell, IndexPath item) {
    prefetched.erase(item);
    if (const auto told = collectionDelegate())
        told->willDisplayCell(*this, static_cast<UICollectionViewCell&>(cell), item);
}

bool UICollectionView::mayHighlight(IndexPath item) {
    const auto asked = collectionDelegate();
    return !asked || asked->shouldHighlightItem(*this, item);
}

void UICollectionView::didHighlight(IndexPath item, bool isHighlighted) {
    const auto told = collectionDelegate();
    if (!told) return;
    if (isHighlighted) {
        told->didHighlightItem(*this, item);
    } else {
        told->didUnhighlightItem(*this, item);
    }
}

std::optional<IndexPath> UICollectionView::willSelect(IndexPath item) {
    const auto asked = collectionDelegate();
    return !asked || asked->shouldSelectItem(*this, item) ? std::optional(item) : std::nullopt;
}

std::optional<IndexPath> UICollectionView::willDeselect(IndexPath item) {
    const auto asked = collectionDelegate();
    return !asked || asked->shouldDeselectItem(*this, item) ? std::optional(item) : std::nullopt;
}

void UICollectionView::didSelect(IndexPath item) {
    if (const auto told = collectionDelegate()) told->didSelectItem(*this, item);
}

void UICollectionView::didDeselect(IndexPath item) {
    if (const auto told = collectionDelegate()) told->didDeselectItem(*this, item);
}

Ref<UIContextMenuConfiguration> UICollectionView::menuFor(IndexPath item, CGPoint place) {
    const auto asked = collectionDelegate();
    return asked ? asked->contextMenuForItem(*this, item, place) : nullptr;
}

std::vector<UISwipeAction> UICollectionView::swipeActionsFor(IndexPath item) {
    const auto asked = collectionDelegate();
    return asked ? asked->swipeActionsForItem(*this, item) : std::vector<UISwipeAction>();
}

// Prefetching

void UICollectionView::layoutSubviews() {
    ListView::layoutSubviews();
    prefetch();
}

// The items of one more screen on either side.
void UICollectionView::prefetch() {
    const auto told = prefetchDataSource.lock();
    if (!told) return;
    const bool isVertical = canMoveDown();
    const CGRect near = bounds().insetBy(isVertical ? 0 : -bounds().width(), isVertical ? -bounds().height() : 0);
    std::set<IndexPath> wanted;
    std::vector<IndexPath> fresh, stale;
    for (const ListElement& each : elementsIn(near)) {
        if (each.kind != ListElement::Kind::cell || cellForItem(each.indexPath)) continue;
        wanted.insert(each.indexPath);
        if (!prefetched.contains(each.indexPath)) fresh.push_back(each.indexPath);
    }
    for (const IndexPath each : prefetched) {
        if (!wanted.contains(each)) stale.push_back(each);
    }
    prefetched = std::move(wanted);
    if (!stale.empty()) told->cancelPrefetchingForItems(*this, stale);
    if (!fresh.empty()) told->prefetchItems(*this, fresh);
}

// Dragging

bool UICollectionView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    if (&recognizer != hold.get()) return ListView::gestureRecognizerShouldBegin(recognizer);
    const auto asked = dragDelegate.lock();
    const auto item = indexPathForItemAt(recognizer.locationIn(this));
    if (!asked || !dragInteractionEnabled || !item || !cellForItem(*item)) return false;
    draggedObject = asked->objectForBeginningDrag(*this, *item);
    return draggedObject != nullptr;
}

void UICollectionView::held(UILongPressGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const CGPoint finger = recognizer.locationIn(nullptr);
    if (recognizer.state() == State::began) {
        if (const auto item = indexPathForItemAt(recognizer.locationIn(this))) lift(*item, finger, {}, false);
        operation = UIDropOperation::cancel;
    } else if (recognizer.state() == State::changed) {
        if (carriedPicture()) carriedPicture()->follow(finger);
    } else {
        drop(recognizer.state() == State::ended);
    }
}

void UICollectionView::carriedItemMoved() {
    const auto asked = dropDelegate.lock();
    if (!asked || !draggedObject) return;
    const CGPoint location = carriedPicture()->finger();
    // Between two items the last one counts.
    for (const ListElement& each : elementsIn({location, {1, 1}})) {
        if (each.kind == ListElement::Kind::cell && each.frame.contains(location)) destination = each.indexPath;
    }
    operation = asked->dropOperation(*this, location, destination);
    if (operation == UIDropOperation::move && destination && destination->section == carriedItem()->section)
        makeRoomAt(*destination);
}

void UICollectionView::drop(bool isLetGo) {
    const Ref<UICollectionView> alive(this);
    if (carriedItem()) {
        putDown([&]() -> std::optional<IndexPath> {
            const auto told = dropDelegate.lock();
            if (!isLetGo || operation != UIDropOperation::move || !told) return std::nullopt;
            UICollectionViewDropCoordinator coordinator(draggedObject, *carriedItem(), destination);
            told->performDrop(*this, coordinator);
            return coordinator.droppedTo();
        });
    }
    draggedObject = nullptr;
    destination = std::nullopt;
}
