#include "platform/ui/FocusRing.h"

#include "platform/ui/UIView.h"

namespace {

constexpr double gap = 2;

} // namespace

FocusRing::FocusRing(const UIView& view, double cornerRadius, double lineWidth)
    : line(make<CALayer>()) {
    const double reach = view.clipsToBounds() ? 0 : gap + lineWidth;
    line->setBorderWidth(lineWidth);
    line->setBorderColor(UIColor::named(QStringLiteral("systemYellow")));
    line->setCornerRadius(cornerRadius + reach);
    // Above the subviews.
    line->setZPosition(1);
    view.layer()->addSublayer(line);
    following = view.layer()->boundsPublisher().sink(
        [line = line, reach](const CGRect& bounds) { line->setFrame(bounds.insetBy(-reach, -reach)); });
}

FocusRing::~FocusRing() {
    line->removeFromSuperlayer();
}
