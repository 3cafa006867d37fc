#include "platform/ui/UIScrollView.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIWindow.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double animationDuration = 0.3;
// How far the contents glide on, in milliseconds of their speed.
constexpr double normalReach = 499, fastReach = 99;
constexpr double normalRate = 0.998, fastRate = 0.99;

constexpr double indicatorWidth = 3, indicatorGap = 3, indicatorMargin = 10, shortestIndicator = 36, inFrontOfAll = 1e9;

// Beyond an end the contents follow ever less, and never by more than the size of the view.
double rubber(double beyond, double size) {
    return size > 0 ? (1 - 1 / (beyond * 0.55 / size + 1)) * size : 0;
}

double resistedBeyond(double value, double low, double high, double size) {
    if (value < low) return low - rubber(low - value, size);
    if (value > high) return high + rubber(value - high, size);
    return value;
}

// The first of two taps may have set the contents in motion, and the second is for whoever got the first.
bool awaitsTap(const UIView& hit, const UIView& scrollView) {
    const auto isWaiting = [](const Ref<UIGestureRecognizer>& each) { return each->isWaitingForTouches(); };
    for (const UIView* view = &hit; view && view != &scrollView; view = view->superview()) {
        if (std::ranges::any_of(view->gestureRecognizers(), isWaiting)) return true;
    }
    return false;
}

} // namespace

class UIScrollView::Pan final : public UIPanGestureRecognizer {
public:
    explicit Pan(UIScrollView* scrollView)
        : scrollView(scrollView) {
        addTarget(scrollView, &UIScrollView::panned);
    }

    // Some things in the contents are dragged themselves.
    bool mayTakeTouches() const {
        return std::none_of(touches().begin(), touches().end(), [&](const auto& touch) {
            const UIView* each = touch->view().get();
            while (each && each != view() && each->yieldsToScrolling())
                each = each->superview();
            return each && each != view();
        });
    }

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override {
        const auto living = scrollView.lock();
        const bool isCatching = living && living->fingerCameDown(*this->touches().back()->view());
        UIPanGestureRecognizer::touchesBegan(touches, event);
        // Contents that were caught are in the hand at once, so that they come to a proper rest when it opens.
        if (isCatching && state() == State::possible) setState(State::began);
    }

private:
    const Weak<UIScrollView> scrollView;
};

UIScrollView::UIScrollView(const CGRect& frame)
    : UIView(frame)
    , pan(make<Pan>(this))
    , pinch(make<UIPinchGestureRecognizer>(this, &UIScrollView::pinched)) {
    setClipsToBounds(true);
    addGestureRecognizer(pan);
    addGestureRecognizer(pinch);
}

UIScrollView::~UIScrollView() {
    if (link) link->invalidate();
}

// Place

void UIScrollView::followContents(CGPoint growth) {
    motionAcross = motionAcross.movedBy(growth.x);
    motionDown = motionDown.movedBy(growth.y);
    if (dragging) dragStart = dragStart + growth;
    moveTo(contentOffset() + growth);
}

void UIScrollView::setContentOffset(CGPoint offset, bool animated) {
    if (offset == contentOffset()) {
        // It may have been on its way to another one.
        if (!isStepping) stop();
        return;
    }
    if (animated && window()) {
        const CGPoint now = contentOffset();
        stop();
        return run(Activity::animating, ScrollMotion::animated(now.x, offset.x, animationDuration),
                   ScrollMotion::animated(now.y, offset.y, animationDuration));
    }
    setBounds({offset, bounds().size});
}

void UIScrollView::moveTo(CGPoint offset) {
    const bool isOuterStep = !std::exchange(isStepping, true);
    setBounds({offset, bounds().size});
    if (isOuterStep) isStepping = false;
}

void UIScrollView::setBounds(const CGRect& next) {
    const CGPoint before = contentOffset();
    const Ref<UIView> alive(this);
    UIView::setBounds(next);
    if (contentOffset() == before) return rangeMayHaveChanged();
    if (!isStepping) {
        // Somebody else takes over.
        if (dragging) {
            dragStart = dragStart + (contentOffset() - before);
        } else {
            stop();
        }
    }
    placeIndicators();
    if (const auto told = delegate.lock()) told->scrollViewDidScroll(*this);
}

void UIScrollView::setFrame(const CGRect& frame) {
    UIView::setFrame(frame);
    rangeMayHaveChanged();
}

void UIScrollView::setContentSize(CGSize size) {
    if (contents == size) return;
    contents = size;
    rangeMayHaveChanged();
}

void UIScrollView::setContentInset(const UIEdgeInsets& next) {
    if (insets == next) return;
    insets = next;
    roomMayHaveChanged();
}

void UIScrollView::setAdjustsInsetForSafeArea(bool adjusts) {
    if (adjustsForSafeArea == adjusts) return;
    adjustsForSafeArea = adjusts;
    roomMayHaveChanged();
}

UIEdgeInsets UIScrollView::adjustedContentInset() const {
    if (!adjustsForSafeArea) return insets;
    const UIEdgeInsets& area = safeAreaInsets();
    return {insets.top + area.top, insets.left + area.left, insets.bottom + area.bottom, insets.right + area.right};
}

void UIScrollView::safeAreaInsetsDidChange() {
    roomMayHaveChanged();
}

CGPoint UIScrollView::lowestOffset() const {
    const UIEdgeInsets room = adjustedContentInset();
    return {-room.left, -room.top};
}

CGPoint UIScrollView::highestOffset() const {
    const UIEdgeInsets room = adjustedContentInset();
    const CGPoint low = lowestOffset();
    const CGSize size = bounds().size;
    return {std::max(contents.width + room.right - size.width, low.x),
            std::max(contents.height + room.bottom - size.height, low.y)};
}

void UIScrollView::roomMayHaveChanged() {
    rangeMayHaveChanged();
    const UIEdgeInsets now = adjustedContentInset();
    if (std::exchange(latestRoom, now) == now) return;
    if (const auto told = delegate.lock()) told->scrollViewDidChangeAdjustedContentInset(*this);
}

void UIScrollView::rangeMayHaveChanged() {
    const CGPoint low = lowestOffset(), high = highestOffset();
    const CGPoint oldLow = std::exchange(lowest, low), oldHigh = std::exchange(highest, high);
    if (low == oldLow && high == oldHigh) return;
    const auto kept = [](double now, double oldBegin, double oldEnd, double begin, double end) {
        if (now == oldBegin) return begin;
        return now > oldBegin && now <= oldEnd ? std::clamp(now, begin, end) : now;
    };
    const CGPoint now = contentOffset();
    if (!dragging && activity == Activity::none)
        moveTo({kept(now.x, oldLow.x, oldHigh.x, low.x, high.x), kept(now.y, oldLow.y, oldHigh.y, low.y, high.y)});
    placeIndicators();
}

void UIScrollView::scrollRectToVisible(const CGRect& rect, bool animated) {
    const UIEdgeInsets room = adjustedContentInset();
    const CGSize size = bounds().size;
    const auto nearest = [](double now, double begin, double end, double before, double after, double length) {
        const double low = end - (length - after), high = begin - before;
        return low > high ? high : std::clamp(now, low, high);
    };
    const CGPoint now = contentOffset();
    setContentOffset(withinContents({nearest(now.x, rect.minX(), rect.maxX(), room.left, room.right, size.width),
                                     nearest(now.y, rect.minY(), rect.maxY(), room.top, room.bottom, size.height)}),
                     animated);
}

CGPoint UIScrollView::withinContents(CGPoint offset) const {
    const CGPoint low = lowestOffset(), high = highestOffset();
    return {std::clamp(offset.x, low.x, high.x), std::clamp(offset.y, low.y, high.y)};
}

// Dragging

bool UIScrollView::isScrollEnabled() const {
    return pan->isEnabled();
}

void UIScrollView::setScrollEnabled(bool isEnabled) {
    if (!isEnabled && isWheeling) endWheel();
    pan->setEnabled(isEnabled);
}

bool UIScrollView::isTracking() const {
    return dragging || pan->numberOfTouches() > 0;
}

bool UIScrollView::canMoveAcross() const {
    return highestOffset().x > lowestOffset().x || (bounces && alwaysBounceHorizontal);
}

bool UIScrollView::canMoveDown() const {
    return highestOffset().y > lowestOffset().y || (bounces && alwaysBounceVertical);
}

bool UIScrollView::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    if (&recognizer == pinch.get()) {
        const auto asked = delegate.lock();
        return maximumZoomScale > minimumZoomScale && asked && asked->viewForZooming(*this);
    }
    if (&recognizer != pan.get()) return true;
    if (!static_cast<const Pan&>(*pan).mayTakeTouches()) return false;
    const CGPoint way = pan->translationIn(this);
    if (way == CGPoint()) return canMoveAcross() || canMoveDown();
    return std::abs(way.x) > std::abs(way.y) ? canMoveAcross() : canMoveDown();
}

Ref<UIView> UIScrollView::hitTest(CGPoint point) {
    const Ref<UIView> hit = UIView::hitTest(point);
    return hit && activity != Activity::none && pan->isEnabled() && !awaitsTap(*hit, *this) ? this : hit;
}

bool UIScrollView::fingerCameDown(const UIView& hit) {
    if (isWheeling) endWheel();
    if (awaitsTap(hit, *this)) return false;
    const bool wasMoving = activity != Activity::none;
    stop();
    return wasMoving;
}

void UIScrollView::panned(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const Ref<UIView> alive(this);
    const State state = recognizer.state();
    if (state == State::began) beginDragging();
    if (!dragging) return;
    // In the superview, since the own points move along.
    const CGPoint way = recognizer.translationIn(superview());
    if (state != State::cancelled) {
        CGPoint offset = dragStart - way;
        if (!canMoveAcross()) offset.x = contentOffset().x;
        if (!canMoveDown()) offset.y = contentOffset().y;
        moveTo(resisted(offset));
    }
    if (state == State::ended || state == State::cancelled) {
        const CGPoint speed = state == State::ended ? recognizer.velocityIn(superview()) : CGPoint();
        endDragging({canMoveAcross() ? -speed.x / 1000 : 0, canMoveDown() ? -speed.y / 1000 : 0});
    }
}

void UIScrollView::beginDragging() {
    stop();
    dragStart = contentOffset();
    dragging = true;
    // What the keys have reached otherwise stays so, since they scroll as well.
    if (keyboardDismissMode != KeyboardDismissMode::none && window() && window()->textInput()) window()->endEditing();
    showIndicators();
    if (const auto told = delegate.lock()) told->scrollViewWillBeginDragging(*this);
}

CGPoint UIScrollView::resisted(CGPoint offset) const {
    const CGPoint low = lowestOffset(), high = highestOffset();
    if (!bounces) return withinContents(offset);
    return {resistedBeyond(offset.x, low.x, high.x, bounds().width()),
            resistedBeyond(offset.y, low.y, high.y, bounds().height())};
}

void UIScrollView::endDragging(CGPoint velocity) {
    const CGPoint now = contentOffset(), low = lowestOffset(), high = highestOffset();
    const bool isFast = decelerationRate == DecelerationRate::fast;
    const double reach = isFast ? fastReach : normalReach, rate = isFast ? fastRate : normalRate;
    CGPoint free = now + velocity * reach;
    if (isPagingEnabled) {
        const CGSize page = bounds().size;
        const auto settled = [](double place, double speed, double length) {
            constexpr double flick = 0.2;
            if (length <= 0) return place;
            const double number = place / length;
            return length * (speed > flick    ? std::ceil(number)
                             : speed < -flick ? std::floor(number)
                                              : std::round(number));
        };
        free = {settled(now.x, velocity.x, page.width), settled(now.y, velocity.y, page.height)};
    }
    const CGPoint proposed = withinContents(free);
    CGPoint target = proposed;
    const auto told = delegate.lock();
    if (told) told->scrollViewWillEndDragging(*this, velocity, target);

    const auto motion = [&](double from, double to, double natural, double wanted, double speed, double begin,
                            double end) {
        if (from < begin || from > end) return ScrollMotion::returning(from, to, speed * 1000);
        const bool meetsEnd = bounces && to == wanted && natural != wanted && from != to;
        return meetsEnd ? ScrollMotion::bouncing(from, natural, rate, to) : ScrollMotion::gliding(from, to, rate);
    };
    const ScrollMotion across = motion(now.x, target.x, free.x, proposed.x, velocity.x, low.x, high.x);
    const ScrollMotion down = motion(now.y, target.y, free.y, proposed.y, velocity.y, low.y, high.y);
    const bool glides = across.duration() > 0 || down.duration() > 0;
    dragging = false;
    if (glides) run(Activity::decelerating, across, down);
    if (told) told->scrollViewDidEndDragging(*this, glides);
    if (!glides) {
        moveTo(target);
        hideIndicators();
    }
}

// Moving by itself

void UIScrollView::run(Activity next, const ScrollMotion& across, const ScrollMotion& down) {
    activity = next;
    motionAcross = across;
    motionDown = down;
    started = Clock::current().mediaTime();
    showIndicators();
    link = make<CADisplayLink>(weakly(
        this, [](UIScrollView& self, const CADisplayLink& tick) { self.step(tick.timestamp() - self.started); }));
}

void UIScrollView::step(double time) {
    const Ref<UIView> alive(this);
    const Ref<CADisplayLink> running = link;
    time = std::max(time, 0.0);
    moveTo({motionAcross.at(time), motionDown.at(time)});
    // The delegate may have begun something else.
    if (link == running && time >= std::max(motionAcross.duration(), motionDown.duration())) stop();
}

void UIScrollView::stop() {
    if (activity == Activity::none) return;
    const Activity ended = std::exchange(activity, Activity::none);
    std::exchange(link, nullptr)->invalidate();
    hideIndicators();
    const auto told = delegate.lock();
    if (!told) return;
    if (ended == Activity::decelerating) {
        told->scrollViewDidEndDecelerating(*this);
    } else {
        told->scrollViewDidEndScrollingAnimation(*this);
    }
}

// Wheel

bool UIScrollView::canScrollBy(CGPoint change) const {
    if (!pan->isEnabled()) return false;
    const CGPoint now = contentOffset(), low = lowestOffset(), high = highestOffset();
    const auto canMove = [](double way, double place, double begin, double end) {
        return way < 0 ? place > begin : way > 0 && place < end;
    };
    return canMove(change.x, now.x, low.x, high.x) || canMove(change.y, now.y, low.y, high.y);
}

void UIScrollView::scrollByWheel(CGPoint change) {
    const Ref<UIView> alive(this);
    if (!dragging) {
        beginDragging();
        isWheeling = true;
    }
    moveTo(withinContents(contentOffset() + change));
}

void UIScrollView::endWheel() {
    if (std::exchange(isWheeling, false)) endDragging({});
}

// Zoom

void UIScrollView::setZoomScale(double scale) {
    const CGRect& now = bounds();
    zoomAround({now.midX(), now.midY()}, std::clamp(scale, minimumZoomScale, maximumZoomScale));
}

void UIScrollView::zoomTo(const CGRect& rect, bool animated) {
    const auto change = [&] {
        const CGSize room = bounds().size;
        const double scale = std::clamp(std::min(room.width / rect.width(), room.height / rect.height()),
                                        minimumZoomScale, maximumZoomScale);
        zoomAround({bounds().midX(), bounds().midY()}, scale);
        moveTo(withinContents({rect.midX() * scale - room.width / 2, rect.midY() * scale - room.height / 2}));
    };
    if (rect.isEmpty()) return;
    if (animated) {
        animate(animationDuration, change);
    } else {
        change();
    }
}

// The place, in the points of the scroll view, stays where it is.
void UIScrollView::zoomAround(CGPoint place, double scale) {
    const auto asked = delegate.lock();
    const auto view = asked ? asked->viewForZooming(*this) : nullptr;
    if (!view || scale == zoom) return;
    const double factor = scale / std::exchange(zoom, scale);
    const CGPoint offset = contentOffset();
    view->setTransform(CGAffineTransform::scale(scale, scale));
    view->setCenter(view->center() * factor);
    contents = contents * factor;
    moveTo(offset + place * (factor - 1));
    lowest = lowestOffset();
    highest = highestOffset();
}

void UIScrollView::pinched(UIPinchGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const auto told = delegate.lock();
    if (!told) return;
    if (recognizer.state() == State::began) told->scrollViewWillBeginZooming(*this);
    if (recognizer.state() != State::cancelled) {
        zoomAround(recognizer.locationIn(this),
                   std::clamp(zoom * recognizer.scale(), minimumZoomScale, maximumZoomScale));
        recognizer.setScale(1);
        told->scrollViewDidZoom(*this);
    }
    if (recognizer.state() == State::ended || recognizer.state() == State::cancelled)
        told->scrollViewDidEndZooming(*this, zoom);
}

// Indicators

// One lies at the edge, as long as the part of the contents that is in sight.
void UIScrollView::placeIndicators() {
    const CGRect room = bounds().inset(adjustedContentInset());
    const auto place = [](const Ref<CALayer>& layer, double begin, double length, double whole, double offset,
                          const std::function<CGRect(double, double)>& frame) {
        if (!layer || length <= 0) return;
        const double size = std::max(length * std::min(length / whole, 1.0), shortestIndicator);
        const double way = std::clamp(offset / std::max(whole - length, 1.0), 0.0, 1.0);
        layer->setFrame(frame(begin + indicatorMargin + way * (length - size - 2 * indicatorMargin), size));
    };
    if (room.isNull()) return;
    place(verticalIndicator, room.minY(), room.height(), contents.height, room.minY(), [&](double y, double length) {
        return CGRect(bounds().maxX() - indicatorWidth - indicatorGap, y, indicatorWidth, length);
    });
    place(horizontalIndicator, room.minX(), room.width(), contents.width, room.minX(), [&](double x, double length) {
        return CGRect(x, bounds().maxY() - indicatorWidth - indicatorGap, length, indicatorWidth);
    });
}

void UIScrollView::showIndicators() {
    const auto show = [&](Ref<CALayer>& layer, bool isWanted) {
        if (!isWanted) return;
        if (!layer) {
            layer = make<CALayer>();
            layer->setBackgroundColor(UIColor::gray(1, 0.35));
            layer->setCornerRadius(indicatorWidth / 2);
            layer->setZPosition(inFrontOfAll);
            this->layer()->addSublayer(layer);
        }
        layer->removeAllAnimations();
        layer->setOpacity(1);
    };
    const CGPoint low = lowestOffset(), high = highestOffset();
    show(verticalIndicator, showsVerticalScrollIndicator && high.y > low.y);
    show(horizontalIndicator, showsHorizontalScrollIndicator && high.x > low.x);
    placeIndicators();
}

void UIScrollView::hideIndicators() {
    for (const auto& layer : {verticalIndicator, horizontalIndicator}) {
        if (!layer || layer->opacity() == 0) continue;
        CAKeyframeAnimation fade(u"opacity"_s);
        fade.values = {1, 1, 0};
        fade.keyTimes = {0, 0.6, 1};
        fade.duration = 0.6;
        layer->setOpacity(0);
        layer->add(fade, u"fade"_s);
    }
}
