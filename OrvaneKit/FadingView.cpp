/*
 * Masks a view with a gradient that is clear at two opposite edges and opaque between them.
 */
#include "OrvaneKit/FadingView.h"

#include "platform/layers/CAGradientLayer.h"

void kit::EdgeFade::apply(const UIView& view) const {
    const CGRect& room = view.bounds();
    if (room.isEmpty()) return;
    // The fade as a share of the side: 30 of 300 gives 0.1, so the stops are 0, 0.1, 0.9 and 1.
    const double part = leftToRight ? width / room.width() : height / room.height();
    const auto mask = make<CAGradientLayer>();
    mask->setFrame(room);
    mask->setColors({UIColor::clear(), UIColor::black(), UIColor::black(), UIColor::clear()});
    mask->setLocations({0, part, 1 - part, 1});
    mask->setStartPoint(leftToRight ? CGPoint{0, 0.5} : CGPoint{0.5, 0});
    mask->setEndPoint(leftToRight ? CGPoint{1, 0.5} : CGPoint{0.5, 1});
    view.layer()->setMask(mask);
}
