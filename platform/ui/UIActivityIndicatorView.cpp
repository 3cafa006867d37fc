/*
 * Draws an open ring as the stroke of a shape layer and leaves the turning to an endless animation
 * on that layer. The animates flag guards both ends, so that starting or stopping twice changes
 * nothing, and the view is hidden whenever it stands still. Layout draws the arc around the
 * layer's own origin and puts that origin in the middle of the view, which the ring then turns
 * about.
 */
#include "platform/ui/UIActivityIndicatorView.h"

#include "platform/layers/CAShapeLayer.h"

#include <algorithm>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double size = 24, margin = 1.5, lineWidth = 2;
// The ring is open at the top left. In parts of a turn from the top.
constexpr double start = 0.08, end = 0.81;

} // namespace

UIActivityIndicatorView::UIActivityIndicatorView(const UIColor& color)
    : UIView({0, 0, size, size})
    , ring(make<CAShapeLayer>()) {
    ring->setFillColor(UIColor::clear());
    ring->setStrokeColor(color);
    ring->setStroke({.lineWidth = lineWidth, .cap = LineCap::round});
    layer()->addSublayer(ring);
    setUserInteractionEnabled(false);
    setHidden(true);
}

const UIColor& UIActivityIndicatorView::color() const {
    return ring->strokeColor();
}

void UIActivityIndicatorView::setColor(const UIColor& color) {
    ring->setStrokeColor(color);
}

void UIActivityIndicatorView::startAnimating() {
    if (std::exchange(animates, true)) return;
    setHidden(false);
    CABasicAnimation turning(u"transform.rotation"_s);
    turning.fromValue = 0.0;
    turning.toValue = 2 * std::numbers::pi;
    turning.duration = 1;
    turning.repeatCount = std::numeric_limits<double>::infinity();
    ring->add(turning, u"turning"_s);
}

void UIActivityIndicatorView::stopAnimating() {
    if (!std::exchange(animates, false)) return;
    ring->removeAnimation(u"turning"_s);
    setHidden(true);
}

CGSize UIActivityIndicatorView::intrinsicContentSize() const {
    return {size, size};
}

void UIActivityIndicatorView::layoutSubviews() {
    // The margin leaves room for half the line: at size 24 the radius is 12 - 1.5 = 10.5 and the
    // stroke reaches 11.5. A tiny view gets radius 0 instead of a negative one.
    const double radius = std::max(std::min(bounds().width(), bounds().height()) / 2 - margin, 0.0);
    // Arcs count their angles from the right, the parts from the top, hence the quarter less: 0.08
    // becomes -61.2 degrees and 0.81 becomes 201.6.
    const auto angle = [](double part) { return (part - 0.25) * 2 * std::numbers::pi; };
    CGPath path;
    path.addArc({}, radius, angle(start), angle(end), true);
    ring->setPath(path);
    ring->setPosition({bounds().midX(), bounds().midY()});
}
