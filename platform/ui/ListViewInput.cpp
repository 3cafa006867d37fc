/*
 * Touches, pans and key presses end here in a few shared fields: `pressed`, `swiped`, `gathering`,
 * `focused` and the pair `carried` and `gap`. A tap passes from `touchesBegan` through `press` to
 * `choose`, and also leaves `focused` at the item, so that arrows go on from there. Swipes and
 * two-finger selection are prepared in `gestureRecognizerShouldBegin`, before their handlers
 * `swept` and `gathered` have anything to work on. `showFocus` derives the ring from the fields,
 * so it is called after they change. While an item is carried, `itemAtPlace` and `placeOf`
 * translate between the order of the data and the order on the screen.
 */
#include "platform/foundation/Clock.h"
#include "platform/ui/CarriedItem.h"
#include "platform/ui/EdgeScrolling.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/ListView.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>

// What fingers, mouse and keys do with the items of a list.

namespace {

constexpr double roomDuration = 0.2;
// Whoever scrolls would otherwise see every cell under the finger light up.
constexpr double pressDelay = 0.08;
// Items that lack a button, between two that have it.
constexpr int mostWithout = 8;

} // namespace

// Touches

Ref<ListCell> ListView::cellUnder(const UITouches& touches) const {
    // Climbs from the touched view to the direct child of the list and looks that up among the
    // shown ones. A touch on the list itself climbs past it to null, and so finds no cell.
    const UIView* view = touches.front()->view().get();
    while (view && view->superview() != this)
        view = view->superview();
    for (const auto& [key, each] : shown) {
        if (each.view.get() == view) return as<ListCell>(each.view);
    }
    return nullptr;
}

void ListView::press(const Ref<ListCell>& cell) {
    // Counting each change, even one to null, makes a delayed highlight from an earlier press
    // lapse.
    ++presses;
    // `pressed` has its new value before the old cell goes dark, so whatever `didHighlight` sets
    // off does not meet the old one there.
    const Ref<ListCell> before = std::exchange(pressed, cell);
    if (before && before->isHighlighted()) highlight(*before, false);
}

void ListView::highlight(ListCell& cell, bool isHighlighted) {
    cell.setHighlighted(isHighlighted);
    if (const auto item = indexPathForCell(cell)) didHighlight(*item, isHighlighted);
}

void ListView::touchesBegan(const UITouches& touches, const UIEvent& event) {
    if (swiped) return swiped->close();
    const auto cell = maySelect() ? cellUnder(touches) : nullptr;
    const auto item = cell ? indexPathForCell(*cell) : std::nullopt;
    // Without a `pressed` cell the touch belongs to the scroll view. `touchesEnded` and
    // `touchesCancelled` decide by the same field, so a touch stays on one side.
    if (!item || !mayHighlight(*item)) return UIScrollView::touchesBegan(touches, event);
    press(cell);
    if (!delaysContentTouches) return highlight(*cell, true);
    // If this press made the count 5 and the finger leaves or scrolls within the 0.08 seconds,
    // `press(nullptr)` makes it 6 and the cell stays dark. Comparing cells would not do, since the
    // same one may be pressed again in that time.
    Clock::current().schedule(event.timestamp() + pressDelay, weakly(this, [expected = presses](ListView& self) {
                                  if (self.presses == expected && self.pressed) self.highlight(*self.pressed, true);
                              }));
}

void ListView::touchesEnded(const UITouches& touches, const UIEvent& event) {
    if (!pressed) return UIScrollView::touchesEnded(touches, event);
    const Ref<ListCell> cell = pressed;
    press(nullptr);
    const auto item = indexPathForCell(*cell);
    // A finger that is lifted outside its cell chooses nothing.
    if (!item || !cell->pointInside(touches.front()->locationIn(cell.get()))) return;
    // With this set, `becomeFirstResponder` returns before it picks an item of its own or tells of
    // a moved focus. The tapped item is set below instead.
    isFingerThere = true;
    followWithKeys(*this);
    isFingerThere = false;
    focused = item;
    isFocusSeen = false;
    showFocus();
    choose(*item);
}

void ListView::touchesCancelled(const UITouches& touches, const UIEvent& event) {
    if (!pressed) return UIScrollView::touchesCancelled(touches, event);
    press(nullptr);
}

// Swiping

bool ListView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    if (&recognizer == sweep.get()) return maySweep();
    if (&recognizer != gather.get()) return UIScrollView::gestureRecognizerShouldBegin(recognizer);
    // Location less translation is where the fingers set out: at x 120 after moving by 10, the
    // item at 110 counts.
    const auto item = indexPathForItemAt(gather->locationIn(this) - gather->translationIn(this));
    if (!item || !mayGather(*item)) return false;
    // Just the first item is known yet. `gathered` fills in the rest when the gesture reports that
    // it began.
    gathering = Gathering{.first = *item};
    return true;
}

bool ListView::maySweep() {
    const CGPoint way = sweep->translationIn(this);
    // A way of (-10, 10) still counts as a swipe, (-10, 11) is left to scrolling.
    if (way.x == 0 || std::abs(way.y) > std::abs(way.x)) return false;
    const auto item = indexPathForItemAt(sweep->locationIn(this) - way);
    // This already makes the `SwipedCell`, which `swept` then pulls. An item without actions lets
    // the gesture fail.
    return item && uncover(*item, way.x < 0 ? SwipedCell::Side::right : SwipedCell::Side::left);
}

// True means that `swiped` is set, on which `uncoverActions` relies. Without a cell or actions it
// returns before `cover`, so whatever was uncovered before stays so.
bool ListView::uncover(IndexPath item, SwipedCell::Side side) {
    const auto cell = cellForItem(item);
    if (!cell) return false;
    auto actions = side == SwipedCell::Side::right ? swipeActionsFor(item) : leadingSwipeActionsFor(item);
    if (actions.empty()) return false;
    // The former item must be reported as covered before `swipedItem` is overwritten and
    // `willUncover` tells of the new one.
    cover();
    swipedItem = item;
    swiped = make<SwipedCell>(cell, side, std::move(actions), weakly(this, [](ListView& self) { self.cover(); }));
    willUncover(item);
    return true;
}

void ListView::uncoverActions(IndexPath item) {
    if (uncover(item, SwipedCell::Side::right)) swiped->open();
}

void ListView::coverActions() {
    if (swiped) swiped->close();
}

void ListView::cover() {
    // Several paths lead here. Taking `swiped` away first makes a second call do nothing, so
    // `didCover` comes once for each uncovering.
    if (!std::exchange(swiped, nullptr)) return;
    didCover(std::exchange(swipedItem, std::nullopt));
}

void ListView::swept(UIPanGestureRecognizer& recognizer) {
    if (!swiped) return;
    using State = UIGestureRecognizer::State;
    // The last movement is pulled before the release, which then decides with the speed of the
    // finger. A cancelled gesture no longer pulls, it closes.
    if (recognizer.state() != State::cancelled) swiped->pull(recognizer.translationIn(this).x);
    if (recognizer.state() == State::ended) swiped->release(recognizer.velocityIn(this).x);
    if (recognizer.state() == State::cancelled) swiped->close();
}

// Selecting with two fingers

void ListView::gathered(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    // Holds the list while the delegate is called, as it may let go of the list.
    const Ref<ListView> alive(this);
    if (!gathering) return;
    if (recognizer.state() == State::began) {
        // Otherwise lifting the fingers could also count as a tap on the cell where they came
        // down.
        press(nullptr);
        didBeginGathering(gathering->first);
        // Copied after `didBeginGathering`, so what the delegate selects there counts as selected
        // before.
        gathering->before = selected;
        gathering->scrolling =
            make<EdgeScrolling>(*this, weakly(this, [](ListView& self) { self.gatherUpToFinger(); }));
    }
    // Kept in the window's coordinates and converted anew at each use. When the list scrolls at
    // its edge below a resting finger, the same point then leads to another item.
    gathering->finger = recognizer.locationIn(nullptr);
    gathering->scrolling->follow(gathering->finger);
    gatherUpToFinger();
    if (recognizer.state() != State::ended && recognizer.state() != State::cancelled) return;
    gathering->scrolling->stop();
    gathering = std::nullopt;
    didEndGathering();
}

// What the fingers leave again is as it was before.
void ListView::gatherUpToFinger() {
    const auto last = indexPathForItemAt(convertFrom(nullptr, gathering->finger));
    if (!last) return;
    // The wanted set is built afresh from the start each time. With item 7 selected before and the
    // fingers going from 2 to 5, it is 2, 3, 4, 5 and 7; back at 3 it is 2, 3 and 7, so 4 and 5
    // are deselected.
    std::set<IndexPath> wanted = gathering->before;
    const auto [from, to] = std::minmax(gathering->first, *last);
    for (std::optional<IndexPath> each = from; each && *each <= to; each = next(*each, 1))
        wanted.insert(*each);
    // A copy, since `selected` changes during both loops.
    const auto old = selected;
    for (const IndexPath each : old) {
        if (wanted.contains(each)) continue;
        deselectItem(each);
        didDeselect(each);
    }
    for (const IndexPath each : wanted) {
        // Unlike a tap, this does not follow `willSelect` to another item: such an answer, or
        // none, skips the item. As it stays unselected, it is asked about again at the next
        // movement.
        if (old.contains(each) || willSelect(each) != each) continue;
        selected.insert(each);
        if (const auto cell = cellForItem(each)) cell->setSelected(true);
        didSelect(each);
    }
}

Ref<UIView> ListView::hitTest(CGPoint point) {
    const Ref<UIView> hit = UIScrollView::hitTest(point);
    // Answering with the list itself sends the touch to `touchesBegan`, which closes the actions,
    // rather than to the view that was hit.
    return hit && swiped && !swiped->offers(*hit) ? this : hit;
}

Ref<UIContextMenuConfiguration> ListView::configurationForMenu(UIContextMenuInteraction&, CGPoint location) {
    const auto item = indexPathForItemAt(location);
    // Kept for `previewForHighlightingMenu`, which takes it away again.
    menuCell = item ? cellForItem(*item) : nullptr;
    return menuCell ? menuFor(*item, location) : nullptr;
}

Ref<UITargetedPreview> ListView::previewForHighlightingMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) {
    const auto cell = std::exchange(menuCell, nullptr);
    return cell ? make<UITargetedPreview>(cell, this, cell->center()) : nullptr;
}

// Keyboard

bool ListView::canBecomeFirstResponder() const {
    return maySelect() && std::any_of(counts.begin(), counts.end(), [](int count) { return count > 0; });
}

bool ListView::becomeFirstResponder() {
    if (!UIScrollView::becomeFirstResponder()) return false;
    if (isFingerThere) return true;
    // The order is: the preferred item, the remembered one, the first selected one in sight, the
    // first in sight that may have the focus.
    if (const auto wanted = preferredFocus(); wanted && exists(*wanted)) {
        focused = wanted;
    } else if (!focused || !exists(*focused) || !remembersLastFocusedIndexPath) {
        auto visible = indexPathsForVisibleItems();
        std::erase_if(visible, [&](IndexPath each) { return !mayFocus(each); });
        const auto chosen =
            std::find_if(visible.begin(), visible.end(), [&](IndexPath each) { return selected.contains(each); });
        if (!visible.empty()) focused = chosen == visible.end() ? visible.front() : *chosen;
    }
    // The list keeps the keys even so, but without a focused item `keyPressed` hands them to the
    // scroll view.
    if (focused && !mayMoveFocus(std::nullopt, focused)) focused = std::nullopt;
    isFocusSeen = true;
    showFocus();
    if (focused) didMoveFocus(std::nullopt, focused);
    return true;
}

bool ListView::resignFirstResponder() {
    if (!UIScrollView::resignFirstResponder()) return false;
    // Takes the ring away but leaves `focused`, by which the item is found again on return.
    showFocus();
    if (focused && isFocusSeen) didMoveFocus(focused, std::nullopt);
    return true;
}

Ref<UIControl> ListView::reachedButton() const {
    const auto button = window() ? as<UIControl>(window()->firstResponder()) : nullptr;
    // Text inputs do not count, so up and down within them do not jump to another item.
    return button && !button->textInput() && button->isDescendantOf(*this) && hasKeyboardFocus(*button) ? button
                                                                                                        : nullptr;
}

std::optional<IndexPath> ListView::itemOfKeys() const {
    // Otherwise a button may have the keys, and the climb below finds the cell around it.
    if (isFirstResponder()) return isFocusSeen ? focused : std::nullopt;
    const auto button = reachedButton();
    const UIView* cell = button.get();
    while (cell && cell->superview() != this)
        cell = cell->superview();
    const auto* found = dynamic_cast<const ListCell*>(cell);
    return found ? indexPathForCell(*found) : std::nullopt;
}

void ListView::focus(IndexPath item) {
    const auto before = isFocusSeen ? focused : std::nullopt;
    if (!mayMoveFocus(before, item)) return;
    if (const auto button = reachedButton()) {
        button->resignFirstResponder();
        followWithKeys(*this);
    }
    // Set after `followWithKeys`, because `becomeFirstResponder` may choose another item on the
    // way.
    focused = item;
    isFocusSeen = true;
    constexpr double margin = 8;
    // A negative inset enlarges: for a row from 100 to 144, the part from 92 to 152 is brought
    // into sight.
    scrollRectToVisible(frameOfItem(item).insetBy(-margin, -margin), true);
    showFocus();
    didMoveFocus(before, item);
}

void ListView::showFocus() {
    const auto cell = focused && isFocusSeen && isFirstResponder() ? cellForItem(*focused) : nullptr;
    // An unchanged cell keeps its ring.
    if (cell == ringed) return;
    focusRing = cell ? std::make_unique<FocusRing>(*cell, cell->layer()->cornerRadius()) : nullptr;
    ringed = cell;
}

std::optional<IndexPath> ListView::next(IndexPath item, int step) const {
    // `step` is 1 or -1, as it also moves between sections. With counts of 3, 0 and 2, the step
    // after item 2 of section 0 skips the empty section and gives item 0 of section 2.
    IndexPath next(item.item + step, item.section);
    while (!exists(next)) {
        next.section += step;
        if (next.section < 0 || next.section >= int(counts.size())) return std::nullopt;
        next.item = step > 0 ? 0 : counts[std::size_t(next.section)] - 1;
    }
    return next;
}

// Left and right go in the order of the items, up and down to what lies nearest there.
std::optional<IndexPath> ListView::neighbour(IndexPath item, UIKey::Code way) {
    using Code = UIKey::Code;
    if (way == Code::left || way == Code::right) return next(item, way == Code::left ? -1 : 1);
    const CGRect from = frameOfItem(item);
    // The search goes as far as the height of the view plus that of the item. What lies beyond is
    // not found.
    const double reach = from.height() + bounds().height();
    const CGRect region = way == Code::up ? CGRect(bounds().minX(), from.minY() - reach, bounds().width(), reach)
                                          : CGRect(bounds().minX(), from.maxY(), bounds().width(), reach);
    std::optional<IndexPath> best;
    double shortest = 0;
    for (const ListElement& each : elementsIn(region)) {
        const double down = way == Code::up ? from.minY() - each.frame.maxY() : each.frame.minY() - from.maxY();
        // An item beside this one, both from 100 to 144, gives -44 and is left out. Half a point
        // of overlap is allowed for lines that touch.
        if (each.kind != ListElement::Kind::cell || down < -0.5) continue;
        // A line further on counts more than any way across.
        const double distance = down * 1000 + std::abs(each.frame.midX() - from.midX());
        // An item 10 below and 90 across counts 10090 and beats one 12 straight below with 12000.
        // Of equal ones the first stays.
        if (best && distance >= shortest) continue;
        // Layouts speak of places, which differ from items while one is carried.
        best = itemAtPlace(each.indexPath);
        shortest = distance;
    }
    return best;
}

// As from the eye of a layer to that of the next one. Items that have none are left out.
bool ListView::goToSameButton(UIKey::Code way) {
    const auto button = reachedButton();
    const auto from = itemOfKeys(), before = focused;
    if (!button || !from) return false;
    // Kept with `before`, so that a search without success leaves the list where it was.
    const CGPoint offset = contentOffset();
    auto next = neighbour(*from, way);
    for (int tries = 0; next && tries < mostWithout; ++tries, next = neighbour(*next, way)) {
        // Only there its buttons can be reached.
        focused = next;
        scrollRectToVisible(frameOfItem(*next), false);
        // Makes the cells for the new offset now, as `moveAmongAlike` needs the buttons to be
        // there.
        layoutIfNeeded();
        if (moveAmongAlike(*button, {0, way == UIKey::Code::up ? -1.0 : 1.0})) return true;
    }
    focused = before;
    setContentOffset(offset, false);
    return false;
}

// Of several below each other.
bool ListView::goToNextList(const UIKey& key) const {
    const int way = key.code == UIKey::Code::up ? -1 : key.code == UIKey::Code::down ? 1 : 0;
    // A list that itself scrolls up and down keeps these keys.
    return way != 0 && !key.shift && !canMoveDown() && moveAmongAlike(*this, CGPoint(0, way));
}

bool ListView::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    const bool isUpOrDown = key.code == Code::up || key.code == Code::down;
    // Comes before the check for the first responder, since a button has that role here and not
    // the list.
    if (isUpOrDown && !key.control && !key.alt && !key.shift && goToSameButton(key.code)) return true;
    if (!isFirstResponder() || !focused || !exists(*focused) || key.control || key.alt)
        return UIScrollView::keyPressed(key);
    const auto page = [&](double direction) {
        const CGSize room = bounds().inset(adjustedContentInset()).size;
        // With 600 of height and insets of 50 above and below, a page is 500.
        const CGPoint way = canMoveDown() ? CGPoint{0, room.height} : CGPoint{room.width, 0};
        setContentOffset(withinContents(contentOffset() + way * direction), true);
        return true;
    };
    switch (key.code) {
    case Code::left:
    case Code::right:
    case Code::up:
    case Code::down: {
        // After a click they may mean something else, such as what is selected on a page.
        if (!isFocusSeen && UIScrollView::keyPressed(key)) return true;
        auto next = neighbour(*focused, key.code);
        while (next && !mayFocus(*next))
            next = neighbour(*next, key.code);
        if (!next) return goToNextList(key) || UIScrollView::keyPressed(key);
        focus(*next);
        return true;
    }
    case Code::home:
    case Code::end: {
        // A single row may stand beside a film, whose beginning and end are meant.
        const bool isEnd = key.code == Code::end;
        const int sections = int(counts.size());
        const int step = isEnd ? -1 : 1;
        // Starts one step outside, so that `next` also finds the way past empty sections: with
        // counts of 3 and 0, End reaches item 2 of section 0. `counts` is not empty here, since
        // the focused item exists.
        auto last = next(isEnd ? IndexPath(counts.back(), sections - 1) : IndexPath(-1, 0), step);
        while (last && !mayFocus(*last))
            last = next(*last, step);
        const bool hasRows = neighbour(*focused, Code::up) || neighbour(*focused, Code::down);
        if (!isFocusSeen || !hasRows || !last) break;
        focus(*last);
        return true;
    }
    case Code::menu: {
        const CGRect frame = frameOfItem(*focused);
        return window()->openMenuAt(convertTo(window(), {frame.midX(), frame.midY()})) || UIScrollView::keyPressed(key);
    }
    case Code::pageUp:
    case Code::pageDown:
        if (!canMoveDown() && !canMoveAcross()) break;
        return page(key.code == Code::pageUp ? -1 : 1);
    case Code::character:
        if (key.characters != QLatin1String(" ")) break;
        [[fallthrough]];
    case Code::enter: {
        const Ref<ListView> alive(this);
        if (!isFocusSeen && UIScrollView::keyPressed(key)) return true;
        choose(*focused);
        // The border of a chosen one would lie over the line.
        ringed = nullptr;
        // With `ringed` cleared, `showFocus` does not stop at the unchanged cell but makes a new
        // ring above the border.
        showFocus();
        return true;
    }
    default:
        break;
    }
    return UIScrollView::keyPressed(key);
}

// Carrying

void ListView::lift(IndexPath item, CGPoint finger, const UIColor& surface, bool staysInColumn) {
    endCarrying();
    const auto cell = cellForItem(item);
    if (!cell) return;
    press(nullptr);
    // With gap and item the same, each place still shows its own item, so nothing moves yet.
    carried = gap = item;
    picture = make<CarriedItem>(*this, *cell, finger, surface, staysInColumn,
                                weakly(this, [](ListView& self) { self.carriedItemMoved(); }));
    cell->setHidden(true);
}

void ListView::makeRoomAt(IndexPath place) {
    // The finger may report the same place many times. Only a new one is worth arranging for.
    if (!carried || gap == place) return;
    gap = place;
    isArrangementOutdated = true;
    animate(roomDuration, [&] {
        load();
        showElements();
    });
}

void ListView::putDown(const std::function<std::optional<IndexPath>()>& drop) {
    if (!carried) return;
    const Ref<ListView> alive(this);
    const Ref<CarriedItem> held = picture;
    // Closes the gap, so that places and items agree again while the data changes.
    gap = carried;
    isArrangementOutdated = true;
    // The data may load anew, or the item go and come again.
    if (const auto place = drop()) carried = gap = place;
    load();
    if (!carried || !exists(*carried)) return endCarrying();
    picture = held;
    // The item may have another cell by now. It stays hidden until the picture has landed on it.
    if (const auto cell = cellForItem(*carried)) cell->setHidden(true);
    animate(roomDuration, [&] { showElements(); });
    land();
}

void ListView::land() {
    picture->landAt(frameOfItem(*carried), weakly(this, [landing = picture.get()](ListView& self) {
                        // If another item is lifted during the landing, the late call finds
                        // another picture and must not end that carrying.
                        if (self.picture.get() == landing) self.endCarrying();
                    }));
}

void ListView::endCarrying() {
    if (!carried) return;
    // Looked up while `carried` still tells which cell was hidden.
    const auto cell = cellForItem(*carried);
    carried = gap = std::nullopt;
    picture = nullptr;
    if (cell) cell->setHidden(false);
}

// Without the carried one the others move up, and below the gap down again.
IndexPath ListView::itemAtPlace(IndexPath place) const {
    if (!carried) return place;
    if (place == *gap) return *carried;
    // First the gap is taken out, then the carried item put back in; the second test needs the
    // lowered number. With item 3 carried to place 1, the places show 0, 3, 1, 2, 4: place 3
    // becomes 2, which lies before the carried one and stays 2.
    if (gap->section == place.section && gap->item < place.item) --place.item;
    if (carried->section == place.section && carried->item <= place.item) ++place.item;
    return place;
}

IndexPath ListView::placeOf(IndexPath item) const {
    if (!carried) return item;
    if (item == *carried) return *gap;
    // The reverse of `itemAtPlace`, so here the carried item is taken out first. With item 1
    // carried to place 3, item 2 stands at place 1, while item 4 goes to 3 and back to 4.
    if (carried->section == item.section && carried->item < item.item) --item.item;
    if (gap->section == item.section && gap->item <= item.item) ++item.item;
    return item;
}
