#include "PellamComponents/FadingView.h"

#include "platform/layers/CAGradientLayer.h"

#include <algorithm>

void components::EdgeFade::apply(const UIView& view) {
    const CGRect& room = view.bounds();
    if (room.isEmpty()) return;
    if (!mask) {
        mask = make<CAGradientLayer>();
        view.layer()->setMask(mask);
    }
    // Two fades that are too long for the view meet in its middle.
    const double length = std::max(leftToRight ? room.width() : room.height(), top + bottom);
    const double begin = top / length, end = bottom / length;
    mask->setFrame(room);
    mask->setColors(
        {UIColor::clear(), topStop.color, UIColor::black(), UIColor::black(), bottomStop.color, UIColor::clear()});
    mask->setLocations({0, topStop.fraction * begin, begin, 1 - end, 1 - bottomStop.fraction * end, 1});
    mask->setStartPoint({0, 0});
    mask->setEndPoint(leftToRight ? CGPoint{1, 0} : CGPoint{0, 1});
}
