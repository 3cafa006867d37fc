/*
 * Lets a long press lift an item of a collection view and a pan drag it, while the list reorders
 * and scrolls beneath. held calls lift, which puts a snapshot, floating, over the cell; panned
 * moves it and then checks for scrolling and for a new place; letting go leads to cancelDrag,
 * which lands it. A display link calls scroll to go on while the finger rests near an edge.
 * floating is set while the item is held, dragged until it has landed, and checks on the two keep
 * late gestures out.
 */
#include "OrvaneKit/JyReorderableLayout.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"

using namespace Qt::StringLiterals;

namespace {

using State = UIGestureRecognizer::State;

constexpr double pressDuration = 0.35, moveDuration = 0.3, liftedScale = 1.1;
constexpr double shadowRadius = 5, shadowOpacity = 0.7;

void fadeShadow(CALayer& layer, double opacity) {
    CABasicAnimation fading(u"shadowOpacity"_s);
    fading.fromValue = layer.shadowOpacity();
    fading.toValue = opacity;
    fading.duration = moveDuration;
    layer.setShadowOpacity(opacity);
    layer.add(fading, u"shadow"_s);
}

} // namespace

JyReorderableLayout::~JyReorderableLayout() {
    stopScrolling();
}

JyReorderableLayoutDelegate& JyReorderableLayout::delegate() const {
    // Answers for a delegate that does not implement the interface, so callers need no null check.
    // The collection view itself must be there.
    static struct Usual final : JyReorderableLayoutDelegate {
    } usual;
    auto* own = dynamic_cast<JyReorderableLayoutDelegate*>(collectionView()->delegate.lock().get());
    return own ? *own : usual;
}

JyReorderableLayoutDataSource* JyReorderableLayout::dataSource() const {
    return dynamic_cast<JyReorderableLayoutDataSource*>(collectionView()->dataSource.lock().get());
}

void JyReorderableLayout::didMoveToCollectionView() {
    longPress = make<UILongPressGestureRecognizer>(this, &JyReorderableLayout::held);
    longPress->minimumPressDuration = pressDuration;
    pan = make<UIPanGestureRecognizer>(this, &JyReorderableLayout::panned);
    pan->maximumNumberOfTouches = 1;
    // Runs before the layout's own recognizers are added, so longPress is not made to wait for
    // itself.
    for (const auto& other : collectionView()->gestureRecognizers()) {
        if (as<UILongPressGestureRecognizer>(other)) other->requireToFail(longPress);
    }
    for (const Ref<UIGestureRecognizer>& own : {Ref<UIGestureRecognizer>(longPress), Ref<UIGestureRecognizer>(pan)}) {
        own->delegate = this;
        collectionView()->addGestureRecognizer(own);
    }
}

void JyReorderableLayout::willLeaveCollectionView() {
    // Comes first, as it still needs the collection view.
    cancelDrag();
    collectionView()->removeGestureRecognizer(longPress);
    collectionView()->removeGestureRecognizer(pan);
}

std::vector<UICollectionViewLayoutAttributes> JyReorderableLayout::layoutAttributesForElements(const CGRect& rect) {
    auto elements = UICollectionViewFlowLayout::layoutAttributesForElements(rect);
    for (auto& element : elements) {
        // The cell keeps its place in the layout as a gap; by default it is fully transparent.
        if (element.kind == ListElement::Kind::cell && element.indexPath == dragged)
            element.alpha = dataSource() ? dataSource()->reorderingItemAlpha(element.indexPath.section) : 0;
    }
    return elements;
}

// Gestures

bool JyReorderableLayout::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    // The pan starts only once an item is lifted; until then the finger scrolls the list as usual.
    if (&recognizer == pan.get()) return floating != nullptr;
    const auto item = collectionView()->indexPathForItemAt(recognizer.locationIn(collectionView()));
    return item && delegate().allowMove(*item) && !collectionView()->isDragging();
}

bool JyReorderableLayout::shouldRecognizeSimultaneously(const UIGestureRecognizer& one,
                                                        const UIGestureRecognizer& other) {
    const auto isOwn = [&](const UIGestureRecognizer& each) { return &each == longPress.get() || &each == pan.get(); };
    // The press is still held when the pan begins, so the two must run together. For a pair with
    // another recognizer, such as the list's own scrolling, the answer is no.
    return isOwn(one) && isOwn(other);
}

void JyReorderableLayout::held(UILongPressGestureRecognizer& recognizer) {
    // dragged outlasts floating until the landing is over, so a press in between lifts nothing.
    if (recognizer.state() == State::began && !dragged) {
        if (const auto item = collectionView()->indexPathForItemAt(recognizer.locationIn(collectionView())))
            lift(*item);
    } else if (recognizer.state() == State::ended || recognizer.state() == State::cancelled) {
        cancelDrag();
    }
}

void JyReorderableLayout::panned(UIPanGestureRecognizer& recognizer) {
    // What has been let go still lands for a moment.
    if (!floating || recognizer.state() != State::changed) return;
    translation = recognizer.translationIn(collectionView());
    floating->setCenter(taken + translation);
    scrollIfNeeded();
    moveItemIfNeeded();
}

// Dragging

void JyReorderableLayout::lift(IndexPath item) {
    const auto cell = collectionView()->cellForItem(item);
    if (!cell) return;
    delegate().willBeginDragging(item);
    floating = cell->snapshotView();
    floating->setUserInteractionEnabled(false);
    floating->setCenter(cell->center());
    floating->layer()->setShadowRadius(shadowRadius);
    collectionView()->addSubview(floating);
    taken = cell->center();
    translation = {};
    // Set after the snapshot is taken and before the layout runs anew, which then fades the cell
    // itself.
    dragged = item;
    invalidateLayout();
    UIView::animate(moveDuration, [&] { floating->setTransform(CGAffineTransform::scale(liftedScale, liftedScale)); });
    fadeShadow(*floating->layer(), shadowOpacity);
    delegate().didBeginDragging(item);
}

void JyReorderableLayout::moveItemIfNeeded() {
    // A copy, since dragged changes below while the delegate still has to hear the old place.
    const IndexPath from = *dragged;
    const auto to = collectionView()->indexPathForItemAt(floating->center());
    if (!to || *to == from || !delegate().canMove(from, *to)) return;
    delegate().willMove(from, *to);
    collectionView()->performBatchUpdates([&] {
        // Changed together with the move, so that the layout hides the item at its new place and
        // not the one that took the old.
        dragged = *to;
        collectionView()->moveItem(from, *to);
    });
    const CGRect place = layoutAttributesForItem(*to).frame;
    if (floating->bounds().size != place.size)
        UIView::animate(moveDuration, [&] { floating->setBounds({{}, place.size}); });
    delegate().didMove(from, *to);
}

void JyReorderableLayout::cancelDrag() {
    // What has been let go still lands for a moment.
    if (!dragged || !floating) return;
    const IndexPath item = *dragged;
    delegate().willEndDragging(item);
    stopScrolling();
    const CGRect place = layoutAttributesForItem(item).frame;
    // Cleared at once: panned and scroll now leave the view alone, and a second call of cancelDrag
    // returns early.
    const Ref<UIView> landing = std::exchange(floating, nullptr);
    fadeShadow(*landing->layer(), 0);
    UIView::animate(
        moveDuration,
        [&] {
            // The scale goes first, for a frame set on a scaled view would give it other bounds.
            landing->setTransform({});
            landing->setFrame(place);
        },
        [self = Ref(this), landing, item](bool) {
            landing->removeFromSuperview();
            // Another one may have been taken since.
            if (!self->floating) self->dragged = {};
            // The layout may have left its list meanwhile, and delegate() needs one.
            if (!self->collectionView()) return;
            self->invalidateLayout();
            self->delegate().didEndDragging(item);
        });
}

// Scrolling

double JyReorderableLayout::scrollRate() const {
    // Both are in the coordinates of the content, as bounds moves with the scroll offset.
    const CGRect item = floating->frame(), room = collectionView()->bounds();
    auto* asked = dataSource();
    const UIEdgeInsets padding = asked ? asked->scrollTriggerPadding() : trigerPadding,
                       band = asked ? asked->scrollTriggerEdgeInsets() : trigerInsets;
    const auto strength = [](double distance, double length) {
        // With a band of 100 and a speed of 10, an item 25 points from the top gives 1 - 25/100 =
        // 0.75, so the rate is -7.5. Beyond the edge the strength stays at 1, and a band of 0
        // turns that edge off.
        return length > 0 ? std::clamp(1 - distance / length, 0.0, 1.0) : 0;
    };
    const double speed = asked ? asked->scrollSpeedValue() : scrollSpeedValue;
    const double toStart = isVertical() ? strength(item.minY() - room.minY() - padding.top, band.top)
                                        : strength(item.minX() - room.minX() - padding.left, band.left);
    // An item that reaches into both bands goes towards the start.
    if (toStart > 0) return -speed * toStart;
    return speed * (isVertical() ? strength(room.maxY() - padding.bottom - item.maxY(), band.bottom)
                                 : strength(room.maxX() - padding.right - item.maxX(), band.right));
}

void JyReorderableLayout::scrollIfNeeded() {
    if (scrollRate() == 0) return stopScrolling();
    // One link at a time. It holds the layout weakly, or the two would keep each other alive.
    if (!link)
        link =
            make<CADisplayLink>(weakly(this, [](JyReorderableLayout& self, const CADisplayLink&) { self.scroll(); }));
}

void JyReorderableLayout::scroll() {
    if (!floating) return stopScrolling();
    const double rate = scrollRate();
    const CGPoint before = collectionView()->contentOffset();
    const CGPoint way = isVertical() ? CGPoint{0, rate} : CGPoint{rate, 0};
    const CGPoint after = collectionView()->withinContents(before + way);
    if (after == before) return;
    collectionView()->setContentOffset(after);
    // The content slid under a resting finger, so the starting point slides along, or the item
    // would drift away from the finger. Another item may now lie beneath it, hence the check
    // below.
    taken = taken + (after - before);
    floating->setCenter(taken + translation);
    moveItemIfNeeded();
}

void JyReorderableLayout::stopScrolling() {
    if (const auto running = std::exchange(link, nullptr)) running->invalidate();
}
