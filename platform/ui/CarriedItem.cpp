#include "platform/ui/CarriedItem.h"

#include "platform/ui/EdgeScrolling.h"
#include "platform/ui/UIScrollView.h"

namespace {

constexpr double liftDuration = 0.2, landDuration = 0.25, radius = 12;
// A row is as wide as its list, which would cut off what is wider.
constexpr double liftedScale = 1.03, liftedRowScale = 0.97;

} // namespace

CarriedItem::CarriedItem(UIScrollView& list, UIView& cell, CGPoint finger, const UIColor& surface, bool staysInColumn,
                         std::function<void()> moved)
    : list(&list)
    , view(cell.snapshotView())
    , staysInColumn(staysInColumn)
    , moved(std::move(moved))
    , hand(finger)
    , grip(cell.center() - list.convertFrom(nullptr, finger))
    , scrolling(make<EdgeScrolling>(list, weakly(this, [](CarriedItem& self) { self.place(); }))) {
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
    scrolling->stop();
    view->removeFromSuperview();
}

CGPoint CarriedItem::finger() const {
    const auto in = list.lock();
    return in ? in->convertFrom(nullptr, hand) : hand;
}

void CarriedItem::follow(CGPoint finger) {
    hand = finger;
    place();
    scrolling->follow(finger);
}

void CarriedItem::place() {
    const CGPoint next = finger() + grip;
    view->setCenter(staysInColumn ? CGPoint{view->center().x, next.y} : next);
    moved();
}

void CarriedItem::landAt(const CGRect& frame, std::function<void()> landed) {
    scrolling->stop();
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
