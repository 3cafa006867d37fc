/*
 * Turns touches, the mouse and arrow keys into a selection or into new frames for the selected
 * bar. Each way of moving it runs through beginPulling(), then placePulled() for every step, then
 * endPulling(), so the delegate hears the same calls for a drag, a double tap and a key.
 * pullPosition and pulledComponent hold the move under way and are empty between moves. A drag
 * goes through pullTo(), which adds limits and the magnet; keys apply the limits alone. Rows are
 * laid out again only after the end.
 */
#include "PellamComponents/DottedView.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/video/AVAssetTimeSelector.h"
#include "Vantile/video/ComponentView.h"
#include "Vantile/video/ComponentsView.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <cmath>

// Who gets a touch

// The room between bars and clips belongs to the bars.
bool ComponentsView::pointInside(CGPoint point) const {
    constexpr double reachAbove = 20, reachBelow = 10;
    // The x is left out, so ends beyond either side of the film can be touched. A view without
    // height takes nothing, though the reach alone would give it 30 points.
    return bounds().height() > 0 && point.y >= bounds().minY() - reachAbove && point.y < bounds().maxY() + reachBelow;
}

// Rows go on below the film.
bool ComponentsView::isInSight(CGPoint point) const {
    return point.y >= bounds().minY() && point.y < bounds().maxY();
}

PullViewPosition ComponentsView::pullAt(CGPoint point) const {
    // The area to touch is as high as a row and 10 points more on each side: in rows of 41 the
    // reach is 17, and 27 + 34 makes 61.
    const double reach = 10 + (cellHeight - pullHeight) / 2;
    const auto isHit = [&](const UIImageView& view) {
        return !view.isHidden() && view.frame().insetBy(-reach, -reach).contains(point);
    };
    // The two areas reach 8 points into the bar from either side. In one narrower than 16 they
    // overlap, and the left end wins.
    return !isInSight(point)       ? PullViewPosition::none
           : isHit(*leftPullView)  ? PullViewPosition::left
           : isHit(*rightPullView) ? PullViewPosition::right
                                   : PullViewPosition::none;
}

bool ComponentsView::shouldReceiveTouch(const UIGestureRecognizer& recognizer, const UITouch& touch) {
    return &recognizer != barDrag.get() || (touch.isMouse() && UIScreen::main().isWide());
}

bool ComponentsView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    if (&recognizer == barDrag.get()) {
        // The pan begins only after the mouse has moved some points, so what counts is where it
        // was pressed, not where it is now.
        const CGPoint start = barDrag->locationIn(this) - barDrag->translationIn(this);
        const auto bar = pullAt(start) == PullViewPosition::none ? componentAt(start) : nullptr;
        return bar && bar->isResizable();
    }
    // This is for the press. The scroll view's own recognizers have another delegate and are
    // judged by the base class.
    if (recognizer.delegate.lock().get() == this) return pullAt(recognizer.locationIn(this)) != PullViewPosition::none;
    return UIScrollView::gestureRecognizerShouldBegin(recognizer);
}

bool ComponentsView::shouldRecognizeSimultaneously(const UIGestureRecognizer& own, const UIGestureRecognizer& other) {
    // The press begins at once on an end and would otherwise keep taps and double taps from it. A
    // bar that is dragged is not tapped as well.
    return &own != barDrag.get() && dynamic_cast<const UITapGestureRecognizer*>(&other);
}

Ref<ComponentView> ComponentsView::componentAt(CGPoint point) const {
    if (!isInSight(point)) return nullptr;
    const auto found = std::ranges::find_if(
        componentViews, [&](const Ref<ComponentView>& bar) { return bar->frame().contains(point); });
    return found == componentViews.end() ? nullptr : *found;
}

// Taps and menus

// Words are short: the ends of one cover the next, which is clicked all the same.
Ref<ComponentView> ComponentsView::clickedAt(CGPoint point) const {
    const auto bar = componentAt(point);
    const bool isEnd = pullAt(point) != PullViewPosition::none;
    // Where elements may overlap, an end hides whatever bar is below it. Among words only the
    // selected bar is hidden by its own ends; a neighbour below them is still returned.
    return isEnd && (enableOverlaping || bar == selectedComponent) ? nullptr : bar;
}

void ComponentsView::tapped(UITapGestureRecognizer& tap) {
    // The first tap may have set the timeline in motion: by now something else lies there.
    if (doubleTap->state() == UIGestureRecognizer::State::ended) return;
    const CGPoint place = tap.locationIn(this);
    const auto source = dataSource.lock();
    const auto bar = clickedAt(place);
    // Noted before the source is told, since its answer changes selectedComponent.
    isJustSelected = bar && bar != selectedComponent;
    // A tap on an end changes nothing, while one beside both bars and ends goes on with a null
    // model and clears the selection.
    if (!source || (!bar && pullAt(place) != PullViewPosition::none)) return;
    source->selectComponent(bar ? bar->model.lock() : nullptr);
}

// The end of the selected bar goes as far as it can, or the element opens.
void ComponentsView::doubleTapped(UITapGestureRecognizer& tap) {
    if (!selectedComponent) return;
    const CGPoint place = tap.locationIn(this);
    // The ends of a short word reach over all of it, and come under the second tap as the timeline moves.
    const bool isOnBar = isJustSelected || selectedComponent->frame().contains(place);
    const PullViewPosition end = isOnBar ? PullViewPosition::none : pullAt(place);
    if (end != PullViewPosition::none) {
        beginPulling(end);
        const auto [first, last] = frameLimitations(*selectedComponent);
        pullTo(end == PullViewPosition::left ? first : last);
        endPulling();
    } else if (const auto source = dataSource.lock()) {
        source->editComponent(selectedComponent->model.lock());
    }
}

Ref<UIContextMenuConfiguration> ComponentsView::configurationForMenu(UIContextMenuInteraction&, CGPoint place) {
    const auto source = dataSource.lock();
    menuComponent = clickedAt(place);
    const auto model = menuComponent ? menuComponent->model.lock() : nullptr;
    return source && model ? source->contextMenuConfiguration(model) : nullptr;
}

Ref<UITargetedPreview> ComponentsView::previewForHighlightingMenu(UIContextMenuInteraction&,
                                                                  UIContextMenuConfiguration&) {
    return menuComponent ? make<UITargetedPreview>(menuComponent, Ref<UIView>(this), menuComponent->center()) : nullptr;
}

// Dragging an end

void ComponentsView::pulled(UILongPressGestureRecognizer& press) {
    // followPull() heeds this end only when the press begins, so a finger that later leaves it
    // keeps its hold.
    followPull(press, pullAt(press.locationIn(this)));
}

void ComponentsView::dragged(UIPanGestureRecognizer& pan) {
    if (pan.state() == UIGestureRecognizer::State::began) {
        const auto bar = componentAt(pan.locationIn(this) - pan.translationIn(this));
        const auto source = dataSource.lock();
        // beginPulling() takes hold of selectedComponent, so the bar under the mouse has to be
        // selected before followPull() is called. The source's focused id brings it back through
        // select().
        if (bar && source && bar != selectedComponent) source->selectComponent(bar->model.lock());
    }
    followPull(pan, PullViewPosition::whole);
    if (pan.state() != UIGestureRecognizer::State::began) return;
    // It began where the mouse was pressed.
    grip -= pan.translationIn(this).x;
    followFinger();
}

void ComponentsView::followPull(const UIGestureRecognizer& gesture, PullViewPosition end) {
    using State = UIGestureRecognizer::State;
    // Kept in window coordinates: when the timeline scrolls under a finger at rest, fingerPlace()
    // still finds the new place below it.
    finger = gesture.locationIn(nullptr).x;
    if (gesture.state() == State::began) {
        beginPulling(end);
        grip = fingerPlace() - pulledEdge();
        sideScrolling.begin(finger);
    } else if (gesture.state() != State::changed || gesture.numberOfTouches() > 1) {
        // A cancelled drag goes back to where it began, and the delegate hears of that move, too.
        // A second finger ends the drag where it is.
        if (gesture.state() == State::cancelled && pulledComponent) placePulled(edgeBefore);
        // Two fingers zoom.
        endPulling();
    } else if (pulledComponent) {
        followFinger();
        sideScrolling.moveTo(finger);
    }
}

double ComponentsView::fingerPlace() const {
    return convertFrom(nullptr, CGPoint{finger, 0}).x;
}

double ComponentsView::pulledEdge() const {
    if (!pulledComponent) return 0;
    const CGRect bar = pulledComponent->frame();
    // A whole bar is measured by its left end.
    return pullPosition == PullViewPosition::right ? bar.maxX() : bar.minX();
}

void ComponentsView::beginPulling(PullViewPosition end) {
    const auto element = selectedComponent ? selectedComponent->model.lock() : nullptr;
    if (!element || end == PullViewPosition::none) return;
    // One step of undo.
    element->modelChangeState = EditorPreviewModelState::editing;
    setPulled(end);
    constexpr double ofMouse = 8, ofFinger = 20;
    magnet.hold = UIScreen::main().isWide() ? ofMouse : ofFinger;
    pulledComponent = selectedComponent;
    // Needs both pullPosition and pulledComponent, which are set just above.
    edgeBefore = pulledEdge();
    hasMoved = false;
    // A bar that is already narrower than 50 points may stay as it is; otherwise the first touch
    // would stretch it.
    narrowest = std::min(minWidth, selectedComponent->frame().width());
    if (const auto told = timingsDelegate.lock()) told->componentTimingDidBegin();
}

void ComponentsView::endPulling() {
    if (pullPosition == PullViewPosition::none) return;
    sideScrolling.end();
    magnet.release();
    xMagnetView->setHidden(true);
    const PullViewPosition end = pullPosition;
    // The drag is over before the delegate hears of it, so a call of endPulling() from there
    // returns at once.
    setPulled(PullViewPosition::none);
    const auto bar = std::exchange(pulledComponent, nullptr);
    // Whoever only touches an end stays at the time that is shown.
    if (const auto told = timingsDelegate.lock())
        told->componentEdgeDidEndMoving(*bar, hasMoved ? end : PullViewPosition::none);
    // Set only after the delegate has been told, so that what it changes still belongs to the same
    // step of undo.
    if (const auto element = bar->model.lock()) element->modelChangeState = EditorPreviewModelState::finished;
    if (hasMoved) doSoon(places);
}

void ComponentsView::setPulled(PullViewPosition end) {
    pullPosition = end;
    leftPullView->setHighlighted(end == PullViewPosition::left);
    rightPullView->setHighlighted(end == PullViewPosition::right);
    UIImpactFeedbackGenerator().impactOccurred();
}

std::vector<double> ComponentsView::edgesToCatch() const {
    std::vector<double> edges = joints;
    for (const auto& other : componentViews) {
        if (other != pulledComponent) edges.insert(edges.end(), {other->frame().minX(), other->frame().maxX()});
    }
    if (pullPosition != PullViewPosition::whole) return edges;
    // Either of its ends may catch.
    const double width = pulledComponent->frame().width();
    // The count is taken before the loop, which adds to the same list. An edge at 300 gives a bar
    // of 80 points a second catch at 220, where its right end meets 300.
    for (std::size_t i = 0, count = edges.size(); i < count; ++i)
        edges.push_back(edges[i] - width);
    return edges;
}

double ComponentsView::withinLimits(double wanted) const {
    const CGRect bar = pulledComponent->frame();
    const auto [first, last] = frameLimitations(*pulledComponent);
    // In a room narrower than the bar the upper bound would lie below the lower one, which
    // std::clamp does not allow; the bar then stays at first.
    if (pullPosition == PullViewPosition::whole) return std::clamp(wanted, first, std::max(last - bar.width(), first));
    // A bar from 100 to 200 with 50 as its narrowest lets the left end go to 150 and no further.
    // The outer limit is applied last and wins over the width.
    return pullPosition == PullViewPosition::left ? std::max(std::min(wanted, bar.maxX() - narrowest), first)
                                                  : std::min(std::max(wanted, bar.minX() + narrowest), last);
}

void ComponentsView::pullTo(double wanted) {
    if (!pulledComponent) return;
    const CGRect bar = pulledComponent->frame();
    const bool isLeft = pullPosition == PullViewPosition::left, isWhole = pullPosition == PullViewPosition::whole;
    const auto [first, last] = frameLimitations(*pulledComponent);
    const double furthest = std::max(last - bar.width(), first);
    double next = withinLimits(wanted);
    // Exact comparison works, as withinLimits() returns these very bounds when it stops at one.
    const bool isAtLimit = isWhole ? next == first || next == furthest : next == (isLeft ? first : last);
    if (isAtLimit) {
        magnet.release();
    } else {
        next = magnet.pull(pulledEdge(), next, edgesToCatch());
    }
    // A whole bar may have caught with its end.
    const std::vector<double> edges = edgesToCatch();
    const auto ofStart = edges.begin() + std::ptrdiff_t(isWhole ? edges.size() / 2 : edges.size());
    // The first half of the edges is for the start of a whole bar, the second for its end. If next
    // is missing from the first half, the end has caught, and the line is drawn a bar's width
    // further right. At a limit, any place but first means the right one.
    const bool isAtEnd = isWhole && (isAtLimit ? next != first : std::find(edges.begin(), ofStart, next) == ofStart);
    xMagnetView->setHidden(!isAtLimit && !magnet.hasCaught());
    xMagnetView->setDotted(!isAtLimit);
    bringSubviewToFront(xMagnetView);
    xMagnetView->setFrame({next + (isAtEnd ? bar.width() : 0) - 0.5, bounds().minY(), 1, bounds().height()});
    placePulled(next);
}

void ComponentsView::placePulled(double edge) {
    const double now = pulledEdge();
    // Without a move hasMoved stays false, and endPulling() reports a mere touch.
    if (edge == now) return;
    hasMoved = true;
    const CGRect bar = pulledComponent->frame();
    pulledComponent->setFrame(pullPosition == PullViewPosition::whole ? bar.offsetBy(edge - now, 0)
                              : pullPosition == PullViewPosition::left
                                  ? CGRect::fromEdges(edge, bar.minY(), bar.maxX(), bar.maxY())
                                  : CGRect::fromEdges(bar.minX(), bar.minY(), edge, bar.maxY()));
    pulledComponent->setOffset(offset - pulledComponent->frame().minX());
    placePullViews();
    if (const auto told = timingsDelegate.lock()) told->componentEdgeDidMove(*pulledComponent, pullPosition);
}

std::pair<double, double> ComponentsView::frameLimitations(const ComponentView& bar) const {
    double first = 0, last = bounds().width();
    for (const auto& other : componentViews) {
        if (enableOverlaping || other.get() == &bar) continue;
        const CGRect frame = other->frame();
        // Sides are told by the middles, so neighbours that touch still count. Between bars at
        // 0–100 and 230–300, one at 120–200 may reach from 100 to 230.
        if (frame.midX() < bar.frame().midX()) first = std::max(first, frame.maxX());
        if (frame.midX() > bar.frame().midX()) last = std::min(last, frame.minX());
    }
    return {first, last};
}

void ComponentsView::scrollTimeline(double step) {
    constexpr double farthest = 100;
    const auto timeline = videoScrollView.lock();
    // An end that can go no further is left behind.
    if (!timeline || std::abs(fingerPlace() - grip - pulledEdge()) > farthest) return;
    timeline->setContentOffset(timeline->withinContents(timeline->contentOffset() + CGPoint{step, 0}));
    // The finger rests, but another time lies below it now, so the bar is pulled there.
    followFinger();
}

// Keys

bool ComponentsView::keyPressed(const UIKey& key) {
    const int way = key.code == UIKey::Code::left ? -1 : key.code == UIKey::Code::right ? 1 : 0;
    // Here none stands for the view itself having the keys, when arrows choose a bar. If neither
    // it nor an end has them, the key moves the whole bar.
    const PullViewPosition end = leftPullView->isFirstResponder()    ? PullViewPosition::left
                                 : rightPullView->isFirstResponder() ? PullViewPosition::right
                                 : isFirstResponder()                ? PullViewPosition::none
                                                                     : PullViewPosition::whole;
    if (way == 0 || key.control || key.alt) return UIScrollView::keyPressed(key);
    end == PullViewPosition::none ? chooseBeside(way) : pullByKey(end, way, key.shift);
    return true;
}

void ComponentsView::chooseBeside(int way) {
    const auto bars = byTime();
    const auto source = dataSource.lock();
    const auto told = timingsDelegate.lock();
    if (!source || !told || bars.empty()) return;
    const auto count = std::ptrdiff_t(bars.size());
    auto now = std::ranges::find(bars, selectedComponent) - bars.begin();
    // Whoever has deleted one goes on from there.
    if (now == count) {
        const auto isLater = [&](const auto& bar) {
            return bar->model.lock()->additionalInfo->startTime >= told->playhead();
        };
        // With starts at 0, 2 and 5 seconds and the playhead at 3, the first later bar is number
        // 2. Going right, one is taken off and added again, which chooses 2; going left chooses 1.
        now = std::ranges::find_if(bars, isLater) - bars.begin() - (way > 0 ? 1 : 0);
    }
    // Adding the count keeps the remainder from being negative: left of the first bar comes the
    // last, and right of the last the first.
    source->selectComponent(bars[std::size_t((now + way + count) % count)]->model.lock());
}

void ComponentsView::pullByKey(PullViewPosition end, int way, bool isFar) {
    const auto timeline = assetView.lock();
    const auto told = timingsDelegate.lock();
    if (!timeline || !told || pullPosition != PullViewPosition::none) return;
    beginPulling(end);
    if (!pulledComponent) return;
    constexpr CMTime shortest{1, 10};
    // Replaces what beginPulling() has set, so it must come after it. Keys may shorten a bar to a
    // tenth of a second, however few points that is.
    narrowest = std::min(timeline->xFor(shortest).value_or(0), pulledComponent->frame().width());
    const double now = timeline->timeAt(pulledEdge()).value_or(CMTime::zero).seconds();
    // The time is then rounded down to milliseconds: a picture at 1/30 second gives 33. The added
    // 0.01 keeps a 40 that is stored as slightly less from becoming 39.
    const double next = isFar ? now + way : told->pictureBeside(now, way);
    // Times are whole milliseconds. A hair later, the first picture would be without the element.
    const CMTime edge(qint64(std::floor(next * 1000 + 0.01)), 1000);
    // The magnet is left out, so a step by key is not drawn to a near edge.
    placePulled(withinLimits(timeline->xFor(edge).value_or(0)));
    endPulling();
}
