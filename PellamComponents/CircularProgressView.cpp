#include "PellamComponents/CircularProgressView.h"

#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIActivityIndicatorView.h"

#include <algorithm>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double usualLineWidth = 4, duration = 0.5;

Ref<CAShapeLayer> line(const UIColor& color) {
    const auto shape = make<CAShapeLayer>();
    shape->setFillColor(UIColor::clear());
    shape->setStrokeColor(color);
    shape->setStroke({.lineWidth = usualLineWidth, .cap = LineCap::round});
    return shape;
}

} // namespace

CircularProgressView::CircularProgressView(const CGRect& frame)
    : UIView(frame)
    , whole(line(UIColor::gray(1, 0.16)))
    , ring(line(UIColor::white()))
    , spinner(make<UIActivityIndicatorView>()) {
    setUserInteractionEnabled(false);
    ring->setStrokeEnd(0);
    layer()->addSublayer(whole);
    layer()->addSublayer(ring);
    spinner->pin(Anchor::centerX);
    spinner->pin(Anchor::centerY);
    addSubview(spinner);
    setNeedsDisplay();
}

void CircularProgressView::setProgress(double progress) {
    part = progress;
    if (part > 0) {
        spinner->stopAnimating();
    } else {
        spinner->startAnimating();
    }
    whole->setHidden(part == 0);
    setNeedsDisplay();
}

void CircularProgressView::setProgressLineColor(const UIColor& color) {
    ring->setStrokeColor(color);
    spinner->setColor(color);
}

void CircularProgressView::setProgressLineWidth(double width) {
    for (const auto& shape : {whole, ring})
        shape->setStroke({.lineWidth = width, .cap = LineCap::round});
    setNeedsLayout();
}

void CircularProgressView::layoutSubviews() {
    const CGRect& room = bounds();
    const double radius = (std::min(room.width(), room.height()) - ring->stroke().lineWidth) / 2;
    if (radius <= 0) return;
    constexpr double top = -std::numbers::pi / 2, turn = 2 * std::numbers::pi;
    CGPath circle;
    circle.addArc({room.midX(), room.midY()}, radius, top, top + turn, true);
    whole->setPath(circle);
    ring->setPath(circle);
}

// Several changes before one picture are one movement.
void CircularProgressView::display() {
    if (ring->strokeEnd() == part) return;
    const QString name = u"strokeEnd"_s;
    const auto shown = ring->presentation();
    CABasicAnimation filling(name);
    filling.fromValue = shown ? AnimatedProperty(name).read(*shown) : AnimationValue(ring->strokeEnd());
    filling.duration = duration;
    filling.timingFunction = CAMediaTimingFunction::easeInEaseOut();
    ring->setStrokeEnd(part);
    ring->add(filling, name);
}
