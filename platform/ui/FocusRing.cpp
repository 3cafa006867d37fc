#include "platform/ui/FocusRing.h"

#include "platform/ui/UIView.h"

namespace {

constexpr double gap = 2;

} // namespace

FocusRing::FocusRing(const UIView& view, double cornerRadius, double lineWidth)
    : FocusRing(view, cornerRadius, lineWidth, view.clipsToBounds() ? 0 : gap + lineWidth,
                UIColor::named(QStringLiteral("systemYellow"))) {}

std::unique_ptr<FocusRing> FocusRing::within(const UIView& view, double cornerRadius, const UIColor& color) {
    return std::unique_ptr<FocusRing>(new FocusRing(view, cornerRadius, 2, 0, color));
}

FocusRing::FocusRing(const UIView& view, double cornerRadius, double lineWidth, double reach, const UIColor& color)
    : line(make<CALayer>()) {
    line->setBorderWidth(lineWidth);
    line->setBorderColor(color);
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
