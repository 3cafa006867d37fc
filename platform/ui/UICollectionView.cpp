#include "platform/ui/UICollectionView.h"

#include "platform/ui/CarriedItem.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"

#include <algorithm>

namespace {

constexpr double holdBeforeDrag = 0.3;

} // namespace

UICollectionView::UICollectionView(const CGRect& frame, const Ref<UICollectionViewLayout>& layout)
    : ListView(frame)
    , layout(layout)
    , hold(make<UILongPressGestureRecognizer>(this, &UICollectionView::held))
    , sweep(make<UIPanGestureRecognizer>(this, &UICollectionView::swept)) {
    layout->view = this;
    hold->minimumPressDuration = holdBeforeDrag;
    addGestureRecognizer(hold);
    addGestureRecognizer(sweep);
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

// Prefetching

void UICollectionView::layoutSubviews() {
    ListView::layoutSubviews();
    if (swiped && indexPathForCell(*swiped->cell()) != swipedItem) swiped = nullptr;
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
    if (&recognizer == sweep.get()) return maySweep();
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

// Swiping

bool UICollectionView::maySweep() {
    const CGPoint way = sweep->translationIn(this);
    const auto asked = collectionDelegate();
    if (!asked || way.x >= 0 || std::abs(way.y) > -way.x) return false;
    swipedItem = indexPathForItemAt(sweep->locationIn(this) - way);
    const auto cell = swipedItem ? cellForItem(*swipedItem) : nullptr;
    auto actions = cell ? asked->swipeActionsForItem(*this, *swipedItem) : std::vector<UISwipeAction>();
    if (actions.empty()) return false;
    swiped = nullptr;
    swiped = make<SwipedCell>(cell, std::move(actions), weakly(this, [](auto& self) { self.swiped = nullptr; }));
    return true;
}

void UICollectionView::swept(UIPanGestureRecognizer& recognizer) {
    if (!swiped) return;
    using State = UIGestureRecognizer::State;
    if (recognizer.state() != State::cancelled) swiped->pull(recognizer.translationIn(this).x);
    if (recognizer.state() == State::ended) swiped->release(recognizer.velocityIn(this).x);
    if (recognizer.state() == State::cancelled) swiped->close();
}

Ref<UIView> UICollectionView::hitTest(CGPoint point) {
    const Ref<UIView> hit = ListView::hitTest(point);
    return hit && swiped && !swiped->offers(*hit) ? this : hit;
}

void UICollectionView::touchesBegan(const UITouches& touches, const UIEvent& event) {
    if (swiped) return swiped->close();
    ListView::touchesBegan(touches, event);
}
