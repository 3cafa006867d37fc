#include "platform/ui/CarriedItem.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/ui/UIScrollView.h"

#include <algorithm>

namespace {

constexpr double liftDuration = 0.2, landDuration = 0.25, radius = 12;
// A row is as wide as its list, which would cut off what is wider.
constexpr double liftedScale = 1.03, liftedRowScale = 0.97;
// So near an end the list scrolls, and at the end itself so many points a second.
constexpr double reach = 50, fastest = 600;

} // namespace

CarriedItem::CarriedItem(UIScrollView& list, UIView& cell, CGPoint finger, const UIColor& surface, bool staysInColumn,
                         std::function<void()> moved)
    : list(&list)
    , view(cell.snapshotView())
    , staysInColumn(staysInColumn)
    , moved(std::move(moved))
    , hand(finger)
    , grip(cell.center() - list.convertFrom(nullptr, finger)) {
    view->setUserInteractionEnabled(false);
    view->setBackgroundColor(surface);
    view->layer()->setCornerRadius(surface.alpha() > 0 ? radius : cell.layer()->cornerRadius());
    view->layer()->setShadowOpacity(0.35);
    view->layer()->setShadowOffset({0, 8});
    view->layer()->setShadowRadius(12);
    view->layer()->setZPosition(1);
    view->setCenter(cell.center());
    list.addSubview(view);
    const double scale = staysInColumn ? liftedRowScale : liftedScale;
    UIView::animate(liftDuration, [&] { view->setTransform(CGAffineTransform::scale(scale, scale)); });
}

CarriedItem::~CarriedItem() {
    if (link) link->invalidate();
    view->removeFromSuperview();
}

CGPoint CarriedItem::finger() const {
    const auto in = list.lock();
    return in ? in->convertFrom(nullptr, hand) : hand;
}

void CarriedItem::follow(CGPoint finger) {
    hand = finger;
    place();
    if (!link)
        link = make<CADisplayLink>(weakly(this, [](auto& self, const CADisplayLink& tick) { self.scroll(tick); }));
}

void CarriedItem::place() {
    const CGPoint next = finger() + grip;
    view->setCenter(staysInColumn ? CGPoint{view->center().x, next.y} : next);
    moved();
}

void CarriedItem::scroll(const CADisplayLink& tick) {
    const Ref<CarriedItem> alive(this);
    const auto in = list.lock();
    if (!in) return;
    const CGRect room = in->bounds().inset(in->adjustedContentInset());
    const CGPoint now = finger();
    const auto speed = [](double place, double begin, double end) {
        if (place < begin + reach) return -fastest * std::min((begin + reach - place) / reach, 1.0);
        if (place > end - reach) return fastest * std::min((place - end + reach) / reach, 1.0);
        return 0.0;
    };
    const CGPoint way{speed(now.x, room.minX(), room.maxX()) * tick.duration(),
                      speed(now.y, room.minY(), room.maxY()) * tick.duration()};
    const CGPoint before = in->contentOffset();
    if (!(way == CGPoint())) in->setContentOffset(in->withinContents(before + way));
    if (!(in->contentOffset() == before)) return place();
    if (link) std::exchange(link, nullptr)->invalidate();
}

void CarriedItem::landAt(const CGRect& frame, std::function<void()> landed) {
    if (link) std::exchange(link, nullptr)->invalidate();
    UIView::animate(
        landDuration,
        [&] {
            view->setTransform({});
            view->setCenter({frame.midX(), frame.midY()});
        },
        [alive = Ref<CarriedItem>(this), landed = std::move(landed), expected = ++landings](bool) {
            if (alive->landings == expected) landed();
        });
}
