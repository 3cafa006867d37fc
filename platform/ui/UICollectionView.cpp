/*
 * Joins a general list to a layout that places the items, a data source that fills them and
 * delegates that permit things or hear of them. Many methods are hooks that pass a question on and
 * fall back to a default if there is nobody to ask. A held item goes one of two ways, told apart
 * by draggedObject: with it, a drag that ends in drop(); without it, a move that propose()
 * previews and finishMovement() hands to the data source. After each layout prefetch() compares
 * the surroundings with what it announced before.
 */
#include "platform/ui/UICollectionView.h"

#include "platform/foundation/Clock.h"
#include "platform/ui/CarriedItem.h"
#include "platform/ui/SectionIndexView.h"
#include "platform/ui/UILongPressGestureRecognizer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double holdBeforeDrag = 0.3;

// Whatever is not a header is named a footer, so this is meant for section views and not for
// cells.
const QString& nameOf(ListElement::Kind kind) {
    return kind == ListElement::Kind::header ? UICollectionView::elementKindSectionHeader
                                             : UICollectionView::elementKindSectionFooter;
}

double pauseFor(UICollectionView::ReorderingCadence cadence) {
    using Cadence = UICollectionView::ReorderingCadence;
    // Seconds that a place must stay proposed before the items make room for it.
    return cadence == Cadence::immediate ? 0 : cadence == Cadence::fast ? 0.15 : 0.5;
}

} // namespace

const QString UICollectionView::elementKindSectionHeader = u"UICollectionElementKindSectionHeader"_s;
const QString UICollectionView::elementKindSectionFooter = u"UICollectionElementKindSectionFooter"_s;

UICollectionView::UICollectionView(const CGRect& frame, const Ref<UICollectionViewLayout>& layout)
    : ListView(frame)
    , layout(layout)
    , hold(make<UILongPressGestureRecognizer>(this, &UICollectionView::held)) {
    // The layout must not be null, and it needs its view before it is told that it has moved
    // there.
    layout->view = this;
    hold->minimumPressDuration = holdBeforeDrag;
    addGestureRecognizer(hold);
    layout->didMoveToCollectionView();
}

UICollectionView::~UICollectionView() {
    // The layout is shared and may outlive the view, so the way back is cut here.
    layout->view = nullptr;
}

Ref<UICollectionViewDelegate> UICollectionView::collectionDelegate() const {
    // The delegate is held weakly and looked up at each question. If there is none, permissions
    // below are granted, lists come back empty and proposals stand as they are.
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
    if (!asked) return nullptr;
    // Sections are asked for by number; the rest of the index path has no meaning for a header or
    // footer.
    const int section = element.indexPath.section;
    return element.kind == ListElement::Kind::header ? asked->headerForSection(*this, section)
                                                     : asked->footerForSection(*this, section);
}

QStringList UICollectionView::askForIndexTitles() {
    const auto asked = dataSource.lock();
    return asked ? asked->indexTitles(*this) : QStringList();
}

void UICollectionView::goToIndexTitle(int number) {
    const auto asked = dataSource.lock();
    if (!asked) return;
    // number must be a valid index into the titles that the section index shows.
    const IndexPath item = asked->indexPathForIndexTitle(*this, sectionIndex()->titles()[number], number);
    // A list that cannot move down is taken to run sideways, and the item goes to its left edge.
    scrollToItem(item, canMoveDown() ? ScrollPosition::top : ScrollPosition::left, false);
}

void UICollectionView::setCollectionViewLayout(const Ref<UICollectionViewLayout>& next, bool animated,
                                               std::function<void(bool)> completion) {
    if (next != layout) {
        // The old layout hears of it while it still has its view. The new one is told only after
        // both pointers lead to each other.
        layout->willLeaveCollectionView();
        layout->view = nullptr;
        layout = next;
        layout->view = this;
        layout->didMoveToCollectionView();
        setNeedsArrangement();
    }
    // A batch without changes carries the new arrangement, so the cells move from their old frames
    // to the new ones, and the completion goes with it. This happens even if the layout is the
    // same as before.
    if (animated) return performBatchUpdates([] {}, std::move(completion));
    layoutIfNeeded();
    if (completion) completion(true);
}

CGSize UICollectionView::arrange() {
    // Layouts work out their places here, so it comes before the size and before elementsIn() is
    // asked.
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
    // What is on screen no longer counts as announced. Otherwise the next prefetch(), which skips
    // items that have cells, would find it missing from wanted and report it as cancelled.
    prefetched.erase(item);
    // The cast is unchecked: cells from the data source must be of type UICollectionViewCell.
    if (const auto told = collectionDelegate())
        told->willDisplayCell(*this, static_cast<UICollectionViewCell&>(cell), item);
}

void UICollectionView::didEndDisplaying(ListCell& cell, IndexPath item) {
    if (const auto told = collectionDelegate())
        told->didEndDisplayingCell(*this, static_cast<UICollectionViewCell&>(cell), item);
}

void UICollectionView::willDisplaySectionView(UIView& view, ListElement::Kind kind, int section) {
    if (const auto told = collectionDelegate()) told->willDisplaySupplementaryView(*this, view, nameOf(kind), section);
}

void UICollectionView::didEndDisplayingSectionView(UIView& view, ListElement::Kind kind, int section) {
    if (const auto told = collectionDelegate())
        told->didEndDisplayingSupplementaryView(*this, view, nameOf(kind), section);
}

bool UICollectionView::mayFocus(IndexPath item) {
    const auto asked = collectionDelegate();
    return !asked || asked->canFocusItem(*this, item);
}

bool UICollectionView::mayMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) {
    const auto asked = collectionDelegate();
    return !asked || asked->shouldUpdateFocus(*this, from, to);
}

void UICollectionView::didMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) {
    if (const auto told = collectionDelegate()) told->didUpdateFocus(*this, from, to);
}

std::optional<IndexPath> UICollectionView::preferredFocus() {
    const auto asked = collectionDelegate();
    return asked ? asked->indexPathForPreferredFocusedView(*this) : std::nullopt;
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

// Returns the item itself to permit the selection, or nothing to refuse it; no other item is put
// in its place. willDeselect() does the same.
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
    // First, so that the cells for the present bounds exist and prefetch() can tell them from the
    // items around.
    ListView::layoutSubviews();
    prefetch();
}

// The items of one more screen on either side.
void UICollectionView::prefetch() {
    const auto told = prefetchDataSource.lock();
    if (!told || !isPrefetchingEnabled) return;
    const bool isVertical = canMoveDown();
    // Negative insets enlarge the rectangle along the way of scrolling: a view of 800 scrolled to
    // 1600 looks from 800 to 3200.
    const CGRect near = bounds().insetBy(isVertical ? 0 : -bounds().width(), isVertical ? -bounds().height() : 0);
    std::set<IndexPath> wanted;
    std::vector<IndexPath> fresh, stale;
    for (const ListElement& each : elementsIn(near)) {
        // Items with a cell have been loaded already, and headers and footers are not announced.
        if (each.kind != ListElement::Kind::cell || cellForItem(each.indexPath)) continue;
        wanted.insert(each.indexPath);
        if (!prefetched.contains(each.indexPath)) fresh.push_back(each.indexPath);
    }
    // With 3 and 4 announced and 4 and 5 wanted now, 3 is stale, 5 is fresh, and 4 is not
    // mentioned again.
    for (const IndexPath each : prefetched) {
        if (!wanted.contains(each)) stale.push_back(each);
    }
    // Replaced before anybody is told, so a call that comes back into this view finds the new set.
    // The lists handed out are local and not affected.
    prefetched = std::move(wanted);
    if (!stale.empty()) told->cancelPrefetchingForItems(*this, stale);
    if (!fresh.empty()) told->prefetchItems(*this, fresh);
}

// Dragging

bool UICollectionView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    // Other recognizers are the base class's concern.
    if (&recognizer != hold.get()) return ListView::gestureRecognizerShouldBegin(recognizer);
    const auto item = indexPathForItemAt(recognizer.locationIn(this));
    if (!dragInteractionEnabled || !item || !cellForItem(*item)) return false;
    // A drag delegate decides alone: if it gives no object the hold fails, and the data source is
    // not asked whether the item may move. An object kept here marks the whole gesture as a drag
    // for held().
    if (const auto asked = dragDelegate.lock()) {
        draggedObject = asked->objectForBeginningDrag(*this, *item);
        return draggedObject != nullptr;
    }
    const auto asked = dataSource.lock();
    return asked && asked->canMoveItem(*this, *item);
}

void UICollectionView::held(UILongPressGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    // Without a view, so not in the scrolled coordinates of this one; the item below is looked up
    // in those.
    const CGPoint finger = recognizer.locationIn(nullptr);
    if (recognizer.state() == State::began) {
        target = std::nullopt;
        if (const auto item = indexPathForItemAt(recognizer.locationIn(this))) lift(*item, finger, {}, false);
        // Until a drop delegate has answered during the drag, letting go counts as cancelled.
        operation = UIDropOperation::cancel;
    } else if (recognizer.state() == State::changed) {
        if (carriedPicture()) carriedPicture()->follow(finger);
    } else if (draggedObject) {
        // Whatever is neither the beginning nor a change finishes the gesture, but only ended
        // means that the item was let go; a cancelled hold puts it back.
        drop(recognizer.state() == State::ended);
    } else {
        finishMovement(recognizer.state() == State::ended);
    }
}

// Between two items the last one counts.
std::optional<IndexPath> UICollectionView::placeAt(CGPoint location) {
    std::optional<IndexPath> place;
    // The layout may return elements that merely come near, so each frame is checked again.
    for (const ListElement& each : elementsIn({location, {1, 1}})) {
        if (each.kind == ListElement::Kind::cell && each.frame.contains(location)) place = each.indexPath;
    }
    return place;
}

void UICollectionView::carriedItemMoved() {
    const CGPoint location = carriedPicture()->finger();
    // Over a gap the last place stays, so the target does not flicker between items.
    if (const auto place = placeAt(location)) destination = place;
    if (!draggedObject) {
        if (destination) propose(*destination);
        return;
    }
    const auto asked = dropDelegate.lock();
    if (!asked) return;
    operation = asked->dropOperation(*this, location, destination);
    // Room is made only within the item's own section. Over another one the destination is still
    // kept for the drop.
    if (operation == UIDropOperation::move && destination && destination->section == carriedItem()->section)
        makeRoomAt(*destination);
}

void UICollectionView::drop(bool isLetGo) {
    // The delegate may let go of the last reference to this view while it is being told.
    const Ref<UICollectionView> alive(this);
    if (carriedItem()) {
        putDown([&]() -> std::optional<IndexPath> {
            const auto told = dropDelegate.lock();
            // No place is given unless the item was let go, the last answer was a move and the
            // delegate is still there.
            if (!isLetGo || operation != UIDropOperation::move || !told) return std::nullopt;
            UICollectionViewDropCoordinator coordinator(draggedObject, *carriedItem(), destination);
            told->performDrop(*this, coordinator);
            // The delegate may have dropped the item somewhere else than proposed, or nowhere; the
            // coordinator knows.
            return coordinator.droppedTo();
        });
    }
    // Cleared after putDown(), since the coordinator needs the object and held() goes by it.
    draggedObject = nullptr;
    destination = std::nullopt;
}

// Moving

void UICollectionView::propose(IndexPath place) {
    const auto asked = collectionDelegate();
    // The delegate may turn the move to another place, and that one is what counts from here on.
    const IndexPath next = asked ? asked->targetForMove(*this, *carriedItem(), place) : place;
    // Staying over the same place must not start the wait again.
    if (target == next) return;
    // Kept at once, before any room is made, so letting go during the pause still moves the item
    // there.
    target = next;
    const double pause = pauseFor(reorderingCadence);
    if (pause == 0) return makeRoomAt(next);
    // The number lets only the newest proposal act. If place 4 gets number 7 and place 5 gets 8
    // before the pause is over, the first call finds 8 and does nothing. An item put down
    // meanwhile stops it as well.
    Clock::current().schedule(Clock::current().mediaTime() + pause,
                              weakly(this, [next, expected = ++proposals](UICollectionView& self) {
                                  if (self.proposals == expected && self.carriedItem()) self.makeRoomAt(next);
                              }));
}

void UICollectionView::finishMovement(bool isLetGo) {
    // Makes the number of a waiting proposal out of date, so no room is made after the end.
    ++proposals;
    destination = std::nullopt;
    // Taken and emptied in one step, before the early return, so the next move starts without a
    // target.
    const auto to = std::exchange(target, std::nullopt);
    if (!carriedItem()) return;
    const Ref<UICollectionView> alive(this);
    const IndexPath from = *carriedItem();
    putDown([&]() -> std::optional<IndexPath> {
        const auto told = dataSource.lock();
        // A cancelled move, one without a target and one that ends where it began leave the data
        // as they are.
        if (!isLetGo || !to || *to == from || !told) return std::nullopt;
        // The data source changes its data first, so that the view's own move agrees with it. It
        // may also end the carrying in that call, for which the item is checked again below.
        told->moveItem(*this, from, *to);
        if (carriedItem()) moveItem(from, *to);
        return to;
    });
}

bool UICollectionView::beginInteractiveMovementForItem(IndexPath item) {
    const auto asked = dataSource.lock();
    const auto cell = cellForItem(item);
    if (!asked || !cell || !asked->canMoveItem(*this, item)) return false;
    target = std::nullopt;
    // There is no finger here, so the picture is lifted at the centre of the cell. From then on
    // the path is that of a held item without a dragged object.
    lift(item, convertTo(nullptr, cell->center()), {}, false);
    return true;
}

void UICollectionView::updateInteractiveMovementTargetPosition(CGPoint position) {
    // Positions come in the coordinates of this view, while the picture follows those used in
    // held(). Drags with an object are left to their own gesture.
    if (carriedPicture() && !draggedObject) carriedPicture()->follow(convertTo(nullptr, position));
}

void UICollectionView::endInteractiveMovement() {
    // Ends as if the finger had let go; cancelInteractiveMovement() ends the same way but leaves
    // the data source unasked.
    if (!draggedObject) finishMovement(true);
}

void UICollectionView::cancelInteractiveMovement() {
    if (!draggedObject) finishMovement(false);
}
