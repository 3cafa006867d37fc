/*
 * Keeps views just for the cells, headers and footers in the visible part of a scrolling list, and
 * moves them when items come and go. Layout runs load, which renews counts and arrangement if they
 * are marked as outdated, and then showElements, which compares what is wanted with the map of
 * shown views. Changes gather in a batch, which is checked against fresh counts and then either
 * animated or replaced by a full reload. Selection, focus and the carried item are kept by index
 * path, so they have to follow each batch as the views do.
 */
#include "platform/ui/ListView.h"

#include "platform/ui/CarriedItem.h"
#include "platform/ui/EdgeScrolling.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/SectionIndexView.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double changeDuration = 0.3;

// What goes is gone before what comes is seen, since rows that one sees through pass each other on the way.
CAKeyframeAnimation fade(const CALayer& layer, bool isComing) {
    // The full value is the layer's own opacity, so a view that is partly transparent comes back
    // to just that. Over 0.3 seconds, what goes reaches 0 after 0.15, and what comes starts to
    // rise only then.
    const double full = layer.opacity();
    CAKeyframeAnimation animation(u"opacity"_s);
    animation.values = {isComing ? 0 : full, 0, isComing ? full : 0};
    animation.keyTimes = {0, 0.5, 1};
    animation.duration = changeDuration;
    return animation;
}

const QString fadeKey = u"list.fade"_s;

// The views of an item or a section go once the others have come to their places.
void fadeAway(CALayer& layer) {
    auto going = fade(layer, false);
    // Without this and the fill mode the layer would show its own opacity again as soon as the
    // fade is over, and the view could flash up before it is retired.
    going.isRemovedOnCompletion = false;
    going.fillMode = CAMediaTimingFillMode::forwards;
    layer.add(going, fadeKey);
}

} // namespace

// Lives on the stack of the outermost performBatchUpdates. Until isMoving is set, changes are only
// collected; after that, show and hide treat views as coming and going.
struct ListView::Batch {
    ListChange change;
    // Old places while the changes are collected. followViews replaces them by the new places of
    // those cells that were shown.
    std::set<IndexPath> renewed;
    // Those that come from below.
    std::set<IndexPath> rising;
    std::vector<std::function<void(bool)>> completions;
    // Out of sight when the movement is over.
    std::vector<std::pair<Key, Ref<UIView>>> leaving;
    bool isMoving = false;
    // What comes and goes stays in its place on the screen.
    CGPoint scrolled;
};

ListView::ListView(const CGRect& frame)
    : UIScrollView(frame)
    , sweep(make<UIPanGestureRecognizer>(this, &ListView::swept))
    , gather(make<UIPanGestureRecognizer>(this, &ListView::gathered)) {
    gather->minimumNumberOfTouches = 2;
    // Two fingers that select go before those that scroll.
    const auto scrolling = gestureRecognizers();
    addGestureRecognizer(gather);
    for (const auto& recognizer : scrolling)
        addGestureRecognizer(recognizer);
    addGestureRecognizer(sweep);
    addInteraction(make<UIContextMenuInteraction>(this));
}

ListView::~ListView() = default;

// Contents

void ListView::reloadData() {
    // Only marks the data. The counts are asked for at the next load, so several calls in a row
    // cost one reload. The selection is dropped at once, and what is selected between now and then
    // is checked by load.
    isDataOutdated = true;
    selected.clear();
    endCarrying();
    setNeedsLayout();
}

void ListView::setNeedsArrangement() {
    isArrangementOutdated = true;
    setNeedsLayout();
}

void ListView::askForCounts() {
    // A negative answer counts as zero, here and for the items, so the sizes and comparisons that
    // build on counts hold.
    counts.assign(std::size_t(std::max(askNumberOfSections(), 0)), 0);
    for (std::size_t section = 0; section < counts.size(); ++section)
        counts[section] = std::max(askNumberOfItems(int(section)), 0);
}

void ListView::load() {
    // In the middle of a batch the data are ahead of the list.
    if (batch && !batch->isMoving) return;
    // The flag is cleared before the work starts, so that a load called from within it does not
    // begin again.
    if (std::exchange(isDataOutdated, false)) {
        // Backwards, so that each item finds the cell again that it had.
        const auto old = std::exchange(shown, {});
        for (auto each = old.rbegin(); each != old.rend(); ++each)
            retire(each->first, each->second.view);
        askForCounts();
        std::erase_if(selected, [&](IndexPath each) { return !exists(each); });
        // Whoever has the last item taken away is at the one before.
        if (focused && !exists(*focused) && exists(IndexPath(0, focused->section)))
            focused->item = counts[std::size_t(focused->section)] - 1;
        reloadSectionIndexTitles();
        isArrangementOutdated = true;
    }
    const CGSize size = bounds().inset(adjustedContentInset()).size;
    // arrangedFor is the size of the last arrangement, not the last size seen. Small changes that
    // need no new arrangement thus add up, and are judged together against the size that was
    // really used.
    if (!isArrangementOutdated && !(size == arrangedFor) && mustArrangeFor(arrangedFor, size))
        isArrangementOutdated = true;
    if (!std::exchange(isArrangementOutdated, false)) return;
    arrangedFor = size;
    setContentSize(arrange());
}

int ListView::numberOfSections() {
    load();
    return int(counts.size());
}

int ListView::numberOfItems(int section) {
    load();
    return section >= 0 && section < int(counts.size()) ? counts[std::size_t(section)] : 0;
}

int ListView::numberOfPlaces(int section) {
    // Places differ from items while one is carried: its own place closes, and a gap opens where
    // it would land. Carried from a section of 4 into one of 2, it leaves 3 places in each. Within
    // one section the two cancel out.
    return numberOfItems(section) + (gap && gap->section == section) - (carried && carried->section == section);
}

bool ListView::exists(IndexPath item) const {
    return item.section >= 0 && item.section < int(counts.size()) && item.item >= 0 &&
           item.item < counts[std::size_t(item.section)];
}

// Cells

void ListView::setContentInset(const UIEdgeInsets& insets) {
    if (insets == contentInset()) return;
    UIScrollView::setContentInset(insets);
    setNeedsLayout();
}

void ListView::layoutSubviews() {
    // Nothing is asked for before there is room to show it.
    if (bounds().isEmpty()) return;
    load();
    // A scroll asked for before the data were loaded waits until here, where counts and size are
    // known. It goes before showElements, so that a jump makes cells for where it leads and not
    // for where the list was.
    if (pendingScroll) {
        const Scroll scroll = *std::exchange(pendingScroll, std::nullopt);
        scrollToItem(scroll.item, scroll.position, scroll.animated);
    }
    showElements();
    placeFixedViews();
    // Cells are used again, so the swiped one may show another item by now, or none.
    if (swiped && (!swipedItem || indexPathForCell(*swiped->cell()) != swipedItem)) cover();
}

void ListView::setBackgroundView(const Ref<UIView>& view) {
    if (background) background->removeFromSuperview();
    background = view;
    if (!view) return;
    // Cells are put in at index 0 as well, and would end up beneath the background but for this.
    view->layer()->setZPosition(-1);
    insertSubview(view, 0);
}

void ListView::placeFixedViews() {
    if (background) background->setFrame(bounds());
    if (!indexStrip) return;
    const CGRect room = bounds().inset(adjustedContentInset());
    const double width = SectionIndexView::width;
    indexStrip->setFrame({bounds().maxX() - safeAreaInsets().right - width, room.minY(), width, room.height()});
}

void ListView::reloadSectionIndexTitles() {
    const QStringList titles = askForIndexTitles();
    if (titles.isEmpty() && !indexStrip) return;
    if (titles.isEmpty()) {
        std::exchange(indexStrip, nullptr)->removeFromSuperview();
        return setNeedsArrangement();
    }
    if (!indexStrip) {
        // The list holds the strip, so the strip may hold the list only weakly, or neither would
        // ever be freed.
        indexStrip = make<SectionIndexView>(weakly(this, [](ListView& self, int number) {
            self.load();
            self.goToIndexTitle(number);
        }));
        didMakeSectionIndex(*indexStrip);
        addSubview(indexStrip);
        setNeedsArrangement();
    }
    indexStrip->setTitles(titles);
}

void ListView::showElements() {
    settle(bounds());
    // Each wanted view is marked with the number of this pass, and whatever still has an older
    // number has gone out of sight. Those are hidden before the missing ones are made, so that a
    // cell that leaves at the top can serve at once at the bottom.
    ++pass;
    std::vector<std::pair<Key, ListElement>> missing;
    for (const ListElement& element : elementsIn(bounds())) {
        const bool isCell = element.kind == ListElement::Kind::cell;
        // Views are kept by item and not by place, so that cells keep their views when a carried
        // item makes them shift.
        const Key key{element.kind, isCell ? itemAtPlace(element.indexPath) : element.indexPath};
        if (const auto known = shown.find(key); known == shown.end()) {
            missing.emplace_back(key, element);
        } else {
            known->second.pass = pass;
            if (!(known->second.view->frame() == element.frame)) known->second.view->setFrame(element.frame);
            if (std::exchange(known->second.alpha, element.alpha) != element.alpha)
                known->second.view->setAlpha(element.alpha);
        }
    }
    std::vector<std::pair<Key, Ref<UIView>>> gone;
    for (auto each = shown.begin(); each != shown.end();) {
        if (each->second.pass == pass) {
            ++each;
        } else {
            gone.emplace_back(each->first, each->second.view);
            each = shown.erase(each);
        }
    }
    for (const auto& [key, view] : gone)
        hide(key, view);
    for (const auto& [key, element] : missing)
        show(key, element);
    showFocus();
}

void ListView::show(const Key& key, const ListElement& element) {
    const CGRect& frame = element.frame;
    const IndexPath item = key.second;
    const bool isCell = key.first == ListElement::Kind::cell;
    const bool isMoving = batch && batch->isMoving;
    Ref<UIView> view;
    // During a batch this runs inside the animation block, where the first frame and alpha would
    // themselves be animated.
    performWithoutAnimation([&] {
        if (isCell) {
            view = askForCell(item);
        } else {
            view = askForSectionView({item, frame, key.first});
        }
        if (!view) return;
        if (isMoving) {
            // Its contents take their places apart from the list, so that they don't fly in.
            view->removeFromSuperview();
            const double below = isCell && batch->rising.contains(item) ? frame.height() : 0;
            // Starts where the place was on the screen before the list scrolled. With a frame at y
            // 300 and a scroll of 40, the view starts at 260 and moves to 300 along with the rest.
            // A rising cell 50 high starts at 310.
            view->setFrame(frame.offsetBy(-batch->scrolled.x, below - batch->scrolled.y));
            view->layoutIfNeeded();
        } else {
            view->setFrame(frame);
        }
        view->setAlpha(element.alpha);
        view->setHidden(isCell && carried == item);
        if (view->superview() != this) insertSubview(view, 0);
    });
    // A section without a view is not recorded, so it is asked for again in each pass that wants
    // it.
    if (!view) return;
    // Recorded before willDisplay is called, so that cellForItem already finds the cell from
    // there.
    shown[key] = {view, pass, element.alpha};
    if (isMoving) {
        // A renewed cell takes the place of one that was retired at once. Fading it in would leave
        // a hole for the first half of the movement.
        if (!batch->renewed.contains(item)) view->layer()->add(fade(*view->layer(), true), fadeKey);
        view->setFrame(frame);
    }
    if (!isCell) return willDisplaySectionView(*view, key.first, item.section);
    const auto cell = as<ListCell>(view);
    cell->setSelected(selected.contains(item));
    willDisplay(*cell, item);
}

void ListView::hide(const Key& key, const Ref<UIView>& view) {
    if (!batch || !batch->isMoving) return retire(key, view);
    // It moves on to its place before it goes.
    if (key.first == ListElement::Kind::cell && exists(key.second)) view->setFrame(frameOfItem(key.second));
    // It is no longer in shown, but is retired only when the movement ends, so its cell can't be
    // given to another item while it is still seen.
    batch->leaving.emplace_back(key, view);
}

void ListView::retire(const Key& key, const Ref<UIView>& view) {
    // Editing ends while the view still stands for its old item, before it can serve another.
    if (window()) window()->endEditing(*view);
    const auto& [kind, item] = key;
    if (kind != ListElement::Kind::cell) {
        view->removeFromSuperview();
        sectionViews.giveBack(view);
        return didEndDisplayingSectionView(*view, kind, item.section);
    }
    const auto cell = as<ListCell>(view);
    // The press and the focus ring belong to the item. Left on the cell, they would turn up on the
    // next item that it shows.
    if (pressed == cell) press(nullptr);
    if (ringed == cell) {
        focusRing = nullptr;
        ringed = nullptr;
    }
    pool.giveBack(cell);
    didEndDisplaying(*cell, item);
}

Ref<ListCell> ListView::cellForItem(IndexPath item) const {
    const auto found = shown.find({ListElement::Kind::cell, item});
    return found == shown.end() ? nullptr : as<ListCell>(found->second.view);
}

std::vector<Ref<ListCell>> ListView::visibleCells() const {
    std::vector<Ref<ListCell>> cells;
    for (const auto& [key, each] : shown) {
        if (auto cell = as<ListCell>(each.view)) cells.push_back(std::move(cell));
    }
    return cells;
}

std::vector<IndexPath> ListView::indexPathsForVisibleItems() const {
    std::vector<IndexPath> items;
    for (const auto& [key, each] : shown) {
        // The map dates from the last layout, so cells scrolled out since then are sorted out
        // here. visibleCells does not do that.
        if (key.first == ListElement::Kind::cell && each.view->frame().intersects(bounds()))
            items.push_back(key.second);
    }
    return items;
}

std::optional<IndexPath> ListView::indexPathForCell(const ListCell& cell) const {
    for (const auto& [key, each] : shown) {
        if (each.view.get() == &cell) return key.second;
    }
    return std::nullopt;
}

std::optional<IndexPath> ListView::indexPathForItemAt(CGPoint point) {
    load();
    // The search takes an area, and a neighbour may reach into this one, so the point itself is
    // checked afterwards.
    for (const ListElement& element : elementsIn({point, {1, 1}})) {
        if (element.kind == ListElement::Kind::cell && element.frame.contains(point))
            return itemAtPlace(element.indexPath);
    }
    return std::nullopt;
}

CGRect ListView::frameOfItem(IndexPath item) {
    return frameOfPlace(placeOf(item));
}

void ListView::scrollToItem(IndexPath item, ScrollPosition position, bool animated) {
    if (position == ScrollPosition::none) return;
    if (isDataOutdated || bounds().isEmpty()) {
        // Only one scroll waits; a later one replaces it.
        pendingScroll = {item, position, animated};
        return setNeedsLayout();
    }
    load();
    if (!exists(item)) return;
    CGRect frame = frameOfItem(item);
    // Settling the surroundings, one screen height above and below, can move the item itself. It
    // is repeated until the frame stays the same, and starts from the null rectangle so that the
    // first round takes place.
    for (CGRect before = CGRect::null(); !(before == frame); frame = frameOfItem(item)) {
        before = frame;
        settle(frame.insetBy(0, -bounds().height()));
    }
    const UIEdgeInsets room = adjustedContentInset();
    CGPoint offset = contentOffset();
    // With an inset of 64 at the top, an item at y 500 needs the offset 436 to stand just below
    // it.
    if (position == ScrollPosition::top) {
        offset.y = frame.minY() - room.top;
    } else if (position == ScrollPosition::left) {
        offset.x = frame.minX() - room.left;
    } else {
        const CGRect visible = bounds().inset(room);
        // Moves by the distance between the two middles, in both directions: an item around y 900
        // in a view around 300 adds 600.
        offset = offset + CGPoint{frame.midX() - visible.midX(), frame.midY() - visible.midY()};
    }
    setContentOffset(withinContents(offset), animated);
}

// Changes

void ListView::performBatchUpdates(const std::function<void()>& changes, std::function<void(bool)> completion) {
    // insertItems and its like each open a batch, so inside another one they join it, and all
    // their changes become one movement.
    if (batch) {
        changes();
        if (completion) batch->completions.push_back(std::move(completion));
        return;
    }
    const Ref<ListView> alive(this);
    const bool wasLoaded = !isDataOutdated;
    // An arrangement that is due is made now, while counts and data still agree. During the
    // changes load does nothing.
    if (wasLoaded) load();
    const std::vector<int> before = counts;
    Batch now;
    if (completion) now.completions.push_back(std::move(completion));
    // Points to a local, so both ways out below set it back to null before they return.
    batch = &now;
    changes();
    // Taken only after the changes have run, so that it includes the completions of the calls that
    // joined.
    const auto complete = [completions = std::move(now.completions)](bool finished) {
        for (const auto& each : completions)
            each(finished);
    };
    if (wasLoaded && !isDataOutdated) askForCounts();
    // The changes must explain the new counts: 5 items with one removed and two inserted have to
    // be 6. If they don't, or if reloadData was called meanwhile, everything is loaded anew
    // without movement, and the completions are handed on all the same.
    if (!wasLoaded || isDataOutdated || !now.change.leads(before, counts)) {
        batch = nullptr;
        reloadData();
        return animate(0, [] {}, complete);
    }
    animateChanges(now, complete);
    batch = nullptr;
}

// What the list knows of its items goes where they go.
void ListView::followItems(const ListChange& change) {
    const auto follow = [&](std::optional<IndexPath>& item) {
        if (item) item = change.newPlace(*item);
    };
    std::set<IndexPath> stillSelected;
    for (const IndexPath each : selected) {
        if (const auto place = change.newPlace(each)) stillSelected.insert(*place);
    }
    selected = std::move(stillSelected);
    follow(focused);
    follow(swipedItem);
    follow(carried);
    // Where the gap stood was told in old numbers, so it goes back to the item's own place. If the
    // carried item has left, both are none, and places equal items again.
    gap = carried;
    if (!carried) picture = nullptr;
    if (!pendingScroll) return;
    if (const auto place = change.newPlace(pendingScroll->item)) {
        pendingScroll->item = *place;
    } else {
        pendingScroll = std::nullopt;
    }
}

// So do the views. Those whose items have gone leave.
void ListView::followViews(Batch& now) {
    std::set<IndexPath> renewed;
    // Built anew and not renamed in place, since new keys may be old keys of others: after an
    // insertion at 0, item 0 becomes 1 while 1 becomes 2.
    const auto old = std::exchange(shown, {});
    for (const auto& [key, each] : old) {
        const auto& [kind, item] = key;
        const auto section = now.change.renews(item.section) ? std::nullopt : now.change.newSection(item.section);
        const auto place = kind == ListElement::Kind::cell ? now.change.newPlace(item)
                           : section                       ? std::optional(IndexPath(0, *section))
                                                           : std::nullopt;
        // A view without a new place fades and waits in leaving. A renewed cell is retired right
        // away, so that showElements asks for a fresh one. The others keep their view under the
        // new key.
        if (!place) {
            fadeAway(*each.view->layer());
            now.leaving.emplace_back(key, each.view);
        } else if (kind == ListElement::Kind::cell && now.renewed.contains(item)) {
            renewed.insert(*place);
            retire(key, each.view);
        } else {
            shown[{kind, *place}] = each;
        }
    }
    now.renewed = std::move(renewed);
}

void ListView::animateChanges(Batch& now, std::function<void(bool)> completion) {
    followItems(now.change);
    followViews(now);
    isArrangementOutdated = true;
    // Lets load work again, which the block below needs to arrange the new counts. The items and
    // views must have followed by then, since showElements looks them up by their new places.
    now.isMoving = true;
    // The cells that leave are needed until then.
    const auto leaving = std::make_shared<std::vector<std::pair<Key, Ref<UIView>>>>();
    // The completion shares a list that is still empty here. While the block runs, hide may add
    // more views to the batch, and the batch itself is gone once this method's caller returns, so
    // the views are handed over after the block.
    animate(
        changeDuration,
        [&] {
            const CGPoint before = contentOffset();
            load();
            const CGPoint proposed = withinContents(contentOffset());
            // The offset is first brought within the new contents, which may be shorter, and only
            // then offered for adjustment. What that gives is limited once more.
            const CGPoint wanted = offsetAfterChange(proposed);
            if (!(wanted == proposed)) setContentOffset(withinContents(wanted));
            now.scrolled = contentOffset() - before;
            // Moved by as much as the list scrolls, they seem to stand still on the screen while
            // they fade.
            for (const auto& [key, view] : now.leaving)
                view->setFrame(view->frame().offsetBy(now.scrolled.x, now.scrolled.y));
            showElements();
            layoutIfNeeded();
        },
        [self = Ref<ListView>(this), leaving, completion = std::move(completion)](bool finished) {
            for (const auto& [key, view] : *leaving) {
                // The fade holds the view at 0 until it is removed, and a view that is used again
                // would stay unseen.
                view->layer()->removeAnimation(fadeKey);
                self->retire(key, view);
            }
            completion(finished);
        });
    *leaving = std::move(now.leaving);
    if (picture && picture->isLanding()) land();
}

void ListView::insertItems(const std::vector<IndexPath>& items, ItemAnimation animation) {
    // The batch is there whether this call has opened it or joined one, so the changes can be
    // written straight into it.
    performBatchUpdates([&] {
        for (const IndexPath item : items) {
            batch->change.insert(item);
            if (animation == ItemAnimation::bottom) batch->rising.insert(item);
        }
    });
}

void ListView::deleteItems(const std::vector<IndexPath>& items) {
    performBatchUpdates([&] {
        for (const IndexPath item : items)
            batch->change.remove(item);
    });
}

void ListView::moveItem(IndexPath from, IndexPath to) {
    performBatchUpdates([&] { batch->change.move(from, to); });
}

void ListView::reloadItems(const std::vector<IndexPath>& items) {
    // No number changes, so nothing is entered in the change itself; only the cells are replaced.
    performBatchUpdates([&] { batch->renewed.insert(items.begin(), items.end()); });
}

void ListView::insertSections(const std::set<int>& sections) {
    performBatchUpdates([&] {
        for (const int section : sections)
            batch->change.insertSection(section);
    });
}

void ListView::deleteSections(const std::set<int>& sections) {
    performBatchUpdates([&] {
        for (const int section : sections)
            batch->change.removeSection(section);
    });
}

void ListView::reloadSections(const std::set<int>& sections) {
    performBatchUpdates([&] {
        for (const int section : sections)
            batch->change.renewSection(section);
    });
}

void ListView::moveSection(int from, int to) {
    performBatchUpdates([&] { batch->change.moveSection(from, to); });
}

// Selection

void ListView::selectItem(std::optional<IndexPath> item, bool animated, ScrollPosition position) {
    const auto select = [&](IndexPath each, bool isSelected) {
        if (const auto cell = cellForItem(each)) cell->setSelected(isSelected);
    };
    // An item that is selected already is spared, so its cell is not switched off and on again.
    if (!item || !maySelectSeveral()) {
        const auto before = std::exchange(selected, {});
        for (const IndexPath each : before) {
            if (each != item) select(each, false);
        }
    }
    // Before the data are loaded the item can't be checked. It is kept, and load drops it if it
    // turns out not to exist.
    if (!item || (!isDataOutdated && !exists(*item))) return;
    selected.insert(*item);
    select(*item, true);
    scrollToItem(*item, position, animated);
}

void ListView::deselectItem(IndexPath item) {
    if (!selected.erase(item)) return;
    if (const auto cell = cellForItem(item)) cell->setSelected(false);
}

// Asks and tells the hooks, which selectItem and deselectItem don't do. A hook may answer with
// another item, or with none to prevent the change.
void ListView::choose(IndexPath item) {
    const Ref<ListView> alive(this);
    if (maySelectSeveral() && selected.contains(item)) {
        const auto deselected = willDeselect(item);
        // The hook may have named another item or changed the selection itself, so this is checked
        // after it.
        if (!deselected || !selected.contains(*deselected)) return;
        deselectItem(*deselected);
        return didDeselect(*deselected);
    }
    const auto chosen = willSelect(item);
    if (!chosen || !exists(*chosen)) return;
    // Copied before selectItem clears it, since didDeselect has to tell what was selected.
    // Choosing the selected item again, where only one can be, leads to didSelect alone.
    const auto before = selected;
    selectItem(*chosen, false);
    if (!maySelectSeveral()) {
        for (const IndexPath each : before) {
            if (each != *chosen) didDeselect(each);
        }
    }
    didSelect(*chosen);
}
