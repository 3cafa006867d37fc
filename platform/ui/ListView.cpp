#include "platform/ui/ListView.h"

#include "platform/foundation/Clock.h"
#include "platform/ui/CarriedItem.h"
#include "platform/ui/EdgeScrolling.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/SectionIndexView.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double changeDuration = 0.3, roomDuration = 0.2;
// Whoever scrolls would otherwise see every cell under the finger light up.
constexpr double pressDelay = 0.08;

// What goes is gone before what comes is seen, since rows that one sees through pass each other on the way.
CAKeyframeAnimation fade(const CALayer& layer, bool isComing) {
    const double full = layer.opacity();
    CAKeyframeAnimation animation(QStringLiteral("opacity"));
    animation.values = {isComing ? 0 : full, 0, isComing ? full : 0};
    animation.keyTimes = {0, 0.5, 1};
    animation.duration = changeDuration;
    return animation;
}

const QString fadeKey = QStringLiteral("list.fade");

// The views of an item or a section go once the others have come to their places.
void fadeAway(CALayer& layer) {
    auto going = fade(layer, false);
    going.isRemovedOnCompletion = false;
    going.fillMode = CAMediaTimingFillMode::forwards;
    layer.add(going, fadeKey);
}

} // namespace

struct ListView::Batch {
    ListChange change;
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
    counts.assign(std::size_t(std::max(askNumberOfSections(), 0)), 0);
    for (std::size_t section = 0; section < counts.size(); ++section)
        counts[section] = std::max(askNumberOfItems(int(section)), 0);
}

void ListView::load() {
    // In the middle of a batch the data are ahead of the list.
    if (batch && !batch->isMoving) return;
    if (std::exchange(isDataOutdated, false)) {
        // Backwards, so that each item finds the cell again that it had.
        const auto old = std::exchange(shown, {});
        for (auto each = old.rbegin(); each != old.rend(); ++each)
            retire(each->first, each->second.view);
        askForCounts();
        std::erase_if(selected, [&](IndexPath each) { return !exists(each); });
        reloadSectionIndexTitles();
        isArrangementOutdated = true;
    }
    const CGSize size = bounds().inset(adjustedContentInset()).size;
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
    if (pendingScroll) {
        const Scroll scroll = *std::exchange(pendingScroll, std::nullopt);
        scrollToItem(scroll.item, scroll.position, scroll.animated);
    }
    showElements();
    placeFixedViews();
    if (swiped && (!swipedItem || indexPathForCell(*swiped->cell()) != swipedItem)) cover();
}

void ListView::setBackgroundView(const Ref<UIView>& view) {
    if (background) background->removeFromSuperview();
    background = view;
    if (!view) return;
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
    ++pass;
    std::vector<std::pair<Key, ListElement>> missing;
    for (const ListElement& element : elementsIn(bounds())) {
        const bool isCell = element.kind == ListElement::Kind::cell;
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
            view->setFrame(frame.offsetBy(-batch->scrolled.x, below - batch->scrolled.y));
            view->layoutIfNeeded();
        } else {
            view->setFrame(frame);
        }
        view->setAlpha(element.alpha);
        view->setHidden(isCell && carried == item);
        if (view->superview() != this) insertSubview(view, 0);
    });
    if (!view) return;
    shown[key] = {view, pass, element.alpha};
    if (isMoving) {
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
    batch->leaving.emplace_back(key, view);
}

void ListView::retire(const Key& key, const Ref<UIView>& view) {
    if (window()) window()->endEditing(*view);
    const auto& [kind, item] = key;
    if (kind != ListElement::Kind::cell) {
        view->removeFromSuperview();
        sectionViews.giveBack(view);
        return didEndDisplayingSectionView(*view, kind, item.section);
    }
    const auto cell = as<ListCell>(view);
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
        pendingScroll = {item, position, animated};
        return setNeedsLayout();
    }
    load();
    if (!exists(item)) return;
    CGRect frame = frameOfItem(item);
    for (CGRect before = CGRect::null(); !(before == frame); frame = frameOfItem(item)) {
        before = frame;
        settle(frame.insetBy(0, -bounds().height()));
    }
    const UIEdgeInsets room = adjustedContentInset();
    CGPoint offset = contentOffset();
    if (position == ScrollPosition::top) {
        offset.y = frame.minY() - room.top;
    } else if (position == ScrollPosition::left) {
        offset.x = frame.minX() - room.left;
    } else {
        const CGRect visible = bounds().inset(room);
        offset = offset + CGPoint{frame.midX() - visible.midX(), frame.midY() - visible.midY()};
    }
    setContentOffset(withinContents(offset), animated);
}

// Changes

void ListView::performBatchUpdates(const std::function<void()>& changes, std::function<void(bool)> completion) {
    if (batch) {
        changes();
        if (completion) batch->completions.push_back(std::move(completion));
        return;
    }
    const Ref<ListView> alive(this);
    const bool wasLoaded = !isDataOutdated;
    if (wasLoaded) load();
    const std::vector<int> before = counts;
    Batch now;
    if (completion) now.completions.push_back(std::move(completion));
    batch = &now;
    changes();
    const auto complete = [completions = std::move(now.completions)](bool finished) {
        for (const auto& each : completions)
            each(finished);
    };
    if (wasLoaded && !isDataOutdated) askForCounts();
    if (!wasLoaded || isDataOutdated || !now.change.leads(before, counts)) {
        batch = nullptr;
        reloadData();
        return animate(0, [] {}, complete);
    }
    animateChanges(now, complete);
    batch = nullptr;
}

void ListView::animateChanges(Batch& now, std::function<void(bool)> completion) {
    const auto newPlace = [&](std::optional<IndexPath>& item) {
        if (item) item = now.change.newPlace(*item);
    };
    std::set<IndexPath> stillSelected;
    for (const IndexPath each : selected) {
        if (const auto place = now.change.newPlace(each)) stillSelected.insert(*place);
    }
    selected = std::move(stillSelected);
    newPlace(focused);
    newPlace(swipedItem);
    newPlace(carried);
    gap = carried;
    if (!carried) picture = nullptr;
    if (pendingScroll) {
        std::optional<IndexPath> item = pendingScroll->item;
        newPlace(item);
        if (item) {
            pendingScroll->item = *item;
        } else {
            pendingScroll = std::nullopt;
        }
    }

    std::set<IndexPath> renewed;
    const auto old = std::exchange(shown, {});
    for (const auto& [key, each] : old) {
        const auto& [kind, item] = key;
        const auto section = now.change.renews(item.section) ? std::nullopt : now.change.newSection(item.section);
        const auto place = kind == ListElement::Kind::cell ? now.change.newPlace(item)
                           : section                       ? std::optional(IndexPath(0, *section))
                                                           : std::nullopt;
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

    isArrangementOutdated = true;
    now.isMoving = true;
    // The cells that leave are needed until then.
    const auto leaving = std::make_shared<std::vector<std::pair<Key, Ref<UIView>>>>();
    animate(
        changeDuration,
        [&] {
            const CGPoint before = contentOffset();
            load();
            const CGPoint proposed = withinContents(contentOffset());
            const CGPoint wanted = offsetAfterChange(proposed);
            if (!(wanted == proposed)) setContentOffset(withinContents(wanted));
            now.scrolled = contentOffset() - before;
            for (const auto& [key, view] : now.leaving)
                view->setFrame(view->frame().offsetBy(now.scrolled.x, now.scrolled.y));
            showElements();
            layoutIfNeeded();
        },
        [self = Ref<ListView>(this), leaving, completion = std::move(completion)](bool finished) {
            for (const auto& [key, view] : *leaving) {
                view->layer()->removeAnimation(fadeKey);
                self->retire(key, view);
            }
            completion(finished);
        });
    *leaving = std::move(now.leaving);
    if (picture && picture->isLanding()) land();
}

void ListView::insertItems(const std::vector<IndexPath>& items, ItemAnimation animation) {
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
    if (!item || !maySelectSeveral()) {
        const auto before = std::exchange(selected, {});
        for (const IndexPath each : before) {
            if (each != item) select(each, false);
        }
    }
    if (!item || (!isDataOutdated && !exists(*item))) return;
    selected.insert(*item);
    select(*item, true);
    scrollToItem(*item, position, animated);
}

void ListView::deselectItem(IndexPath item) {
    if (!selected.erase(item)) return;
    if (const auto cell = cellForItem(item)) cell->setSelected(false);
}

void ListView::choose(IndexPath item) {
    const Ref<ListView> alive(this);
    if (maySelectSeveral() && selected.contains(item)) {
        const auto deselected = willDeselect(item);
        if (!deselected || !selected.contains(*deselected)) return;
        deselectItem(*deselected);
        return didDeselect(*deselected);
    }
    const auto chosen = willSelect(item);
    if (!chosen || !exists(*chosen)) return;
    const auto before = selected;
    selectItem(*chosen, false);
    if (!maySelectSeveral()) {
        for (const IndexPath each : before) {
            if (each != *chosen) didDeselect(each);
        }
    }
    didSelect(*chosen);
}

// Touches

Ref<ListCell> ListView::cellUnder(const UITouches& touches) const {
    const UIView* view = touches.front()->view().get();
    while (view && view->superview() != this)
        view = view->superview();
    for (const auto& [key, each] : shown) {
        if (each.view.get() == view) return as<ListCell>(each.view);
    }
    return nullptr;
}

void ListView::press(const Ref<ListCell>& cell) {
    ++presses;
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
    if (!item || !mayHighlight(*item)) return UIScrollView::touchesBegan(touches, event);
    press(cell);
    if (!delaysContentTouches) return highlight(*cell, true);
    Clock::current().schedule(event.timestamp() + pressDelay, weakly(this, [expected = presses](ListView& self) {
                                  if (self.presses == expected && self.pressed) self.highlight(*self.pressed, true);
                              }));
}

void ListView::touchesEnded(const UITouches& touches, const UIEvent& event) {
    if (!pressed) return UIScrollView::touchesEnded(touches, event);
    const Ref<ListCell> cell = pressed;
    press(nullptr);
    const auto item = indexPathForCell(*cell);
    if (!item || !cell->pointInside(touches.front()->locationIn(cell.get()))) return;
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
    const auto item = indexPathForItemAt(gather->locationIn(this) - gather->translationIn(this));
    if (!item || !mayGather(*item)) return false;
    gathering = Gathering{.first = *item};
    return true;
}

bool ListView::maySweep() {
    const CGPoint way = sweep->translationIn(this);
    if (way.x == 0 || std::abs(way.y) > std::abs(way.x)) return false;
    const auto item = indexPathForItemAt(sweep->locationIn(this) - way);
    return item && uncover(*item, way.x < 0 ? SwipedCell::Side::right : SwipedCell::Side::left);
}

bool ListView::uncover(IndexPath item, SwipedCell::Side side) {
    const auto cell = cellForItem(item);
    if (!cell) return false;
    auto actions = side == SwipedCell::Side::right ? swipeActionsFor(item) : leadingSwipeActionsFor(item);
    if (actions.empty()) return false;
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
    if (!std::exchange(swiped, nullptr)) return;
    didCover(std::exchange(swipedItem, std::nullopt));
}

void ListView::swept(UIPanGestureRecognizer& recognizer) {
    if (!swiped) return;
    using State = UIGestureRecognizer::State;
    if (recognizer.state() != State::cancelled) swiped->pull(recognizer.translationIn(this).x);
    if (recognizer.state() == State::ended) swiped->release(recognizer.velocityIn(this).x);
    if (recognizer.state() == State::cancelled) swiped->close();
}

// Selecting with two fingers

void ListView::gathered(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const Ref<ListView> alive(this);
    if (!gathering) return;
    if (recognizer.state() == State::began) {
        press(nullptr);
        didBeginGathering(gathering->first);
        gathering->before = selected;
        gathering->scrolling =
            make<EdgeScrolling>(*this, weakly(this, [](ListView& self) { self.gatherUpToFinger(); }));
    }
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
    std::set<IndexPath> wanted = gathering->before;
    const auto [from, to] = std::minmax(gathering->first, *last);
    for (std::optional<IndexPath> each = from; each && *each <= to; each = next(*each, 1))
        wanted.insert(*each);
    const auto old = selected;
    for (const IndexPath each : old) {
        if (wanted.contains(each)) continue;
        deselectItem(each);
        didDeselect(each);
    }
    for (const IndexPath each : wanted) {
        if (old.contains(each) || willSelect(each) != each) continue;
        selected.insert(each);
        if (const auto cell = cellForItem(each)) cell->setSelected(true);
        didSelect(each);
    }
}

Ref<UIView> ListView::hitTest(CGPoint point) {
    const Ref<UIView> hit = UIScrollView::hitTest(point);
    return hit && swiped && !swiped->offers(*hit) ? this : hit;
}

Ref<UIContextMenuConfiguration> ListView::configurationForMenu(UIContextMenuInteraction&, CGPoint location) {
    const auto item = indexPathForItemAt(location);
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
    if (const auto wanted = preferredFocus(); wanted && exists(*wanted)) {
        focused = wanted;
    } else if (!focused || !exists(*focused) || !remembersLastFocusedIndexPath) {
        auto visible = indexPathsForVisibleItems();
        std::erase_if(visible, [&](IndexPath each) { return !mayFocus(each); });
        const auto chosen =
            std::find_if(visible.begin(), visible.end(), [&](IndexPath each) { return selected.contains(each); });
        if (!visible.empty()) focused = chosen == visible.end() ? visible.front() : *chosen;
    }
    if (focused && !mayMoveFocus(std::nullopt, focused)) focused = std::nullopt;
    isFocusSeen = true;
    showFocus();
    if (focused) didMoveFocus(std::nullopt, focused);
    return true;
}

bool ListView::resignFirstResponder() {
    if (!UIScrollView::resignFirstResponder()) return false;
    showFocus();
    if (focused && isFocusSeen) didMoveFocus(focused, std::nullopt);
    return true;
}

void ListView::focus(IndexPath item) {
    const auto before = isFocusSeen ? focused : std::nullopt;
    if (!mayMoveFocus(before, item)) return;
    focused = item;
    isFocusSeen = true;
    constexpr double margin = 8;
    scrollRectToVisible(frameOfItem(item).insetBy(-margin, -margin), true);
    showFocus();
    didMoveFocus(before, item);
}

void ListView::showFocus() {
    const auto cell = focused && isFocusSeen && isFirstResponder() ? cellForItem(*focused) : nullptr;
    if (cell == ringed) return;
    focusRing = cell ? std::make_unique<FocusRing>(*cell, cell->layer()->cornerRadius()) : nullptr;
    ringed = cell;
}

std::optional<IndexPath> ListView::next(IndexPath item, int step) const {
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
    const double reach = from.height() + bounds().height();
    const CGRect region = way == Code::up ? CGRect(bounds().minX(), from.minY() - reach, bounds().width(), reach)
                                          : CGRect(bounds().minX(), from.maxY(), bounds().width(), reach);
    std::optional<IndexPath> best;
    double shortest = 0;
    for (const ListElement& each : elementsIn(region)) {
        const double down = way == Code::up ? from.minY() - each.frame.maxY() : each.frame.minY() - from.maxY();
        if (each.kind != ListElement::Kind::cell || down < -0.5) continue;
        // A line further on counts more than any way across.
        const double distance = down * 1000 + std::abs(each.frame.midX() - from.midX());
        if (best && distance >= shortest) continue;
        best = itemAtPlace(each.indexPath);
        shortest = distance;
    }
    return best;
}

bool ListView::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    if (!isFirstResponder() || !focused || !exists(*focused) || key.control || key.alt)
        return UIScrollView::keyPressed(key);
    const auto page = [&](double direction) {
        const CGSize room = bounds().inset(adjustedContentInset()).size;
        const CGPoint way = canMoveDown() ? CGPoint{0, room.height} : CGPoint{room.width, 0};
        setContentOffset(withinContents(contentOffset() + way * direction), true);
        return true;
    };
    switch (key.code) {
    case Code::left:
    case Code::right:
    case Code::up:
    case Code::down: {
        auto next = neighbour(*focused, key.code);
        while (next && !mayFocus(*next))
            next = neighbour(*next, key.code);
        if (!next) return UIScrollView::keyPressed(key);
        focus(*next);
        return true;
    }
    case Code::pageUp:
        return page(-1);
    case Code::pageDown:
        return page(1);
    case Code::character:
        if (key.characters != QLatin1String(" ")) break;
        [[fallthrough]];
    case Code::enter:
        choose(*focused);
        return true;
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
    carried = gap = item;
    picture = make<CarriedItem>(*this, *cell, finger, surface, staysInColumn,
                                weakly(this, [](ListView& self) { self.carriedItemMoved(); }));
    cell->setHidden(true);
}

void ListView::makeRoomAt(IndexPath place) {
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
    gap = carried;
    isArrangementOutdated = true;
    // The data may load anew, or the item go and come again.
    if (const auto place = drop()) carried = gap = place;
    load();
    if (!carried || !exists(*carried)) return endCarrying();
    picture = held;
    if (const auto cell = cellForItem(*carried)) cell->setHidden(true);
    animate(roomDuration, [&] { showElements(); });
    land();
}

void ListView::land() {
    picture->landAt(frameOfItem(*carried), weakly(this, [landing = picture.get()](ListView& self) {
                        if (self.picture.get() == landing) self.endCarrying();
                    }));
}

void ListView::endCarrying() {
    if (!carried) return;
    const auto cell = cellForItem(*carried);
    carried = gap = std::nullopt;
    picture = nullptr;
    if (cell) cell->setHidden(false);
}

// Without the carried one the others move up, and below the gap down again.
IndexPath ListView::itemAtPlace(IndexPath place) const {
    if (!carried) return place;
    if (place == *gap) return *carried;
    if (gap->section == place.section && gap->item < place.item) --place.item;
    if (carried->section == place.section && carried->item <= place.item) ++place.item;
    return place;
}

IndexPath ListView::placeOf(IndexPath item) const {
    if (!carried) return item;
    if (item == *carried) return *gap;
    if (carried->section == item.section && carried->item < item.item) --item.item;
    if (gap->section == item.section && gap->item <= item.item) ++item.item;
    return item;
}
