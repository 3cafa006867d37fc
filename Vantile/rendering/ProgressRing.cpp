/*
 * Draws progress as a bright arc over a faint full circle. Both are strokes along the same path,
 * set in layoutSubviews, and the arc is the mask of a conic gradient, so only the stroked part of
 * the gradient shows. Progress itself is kept nowhere but in the arc's stroke end.
 */
#include "Vantile/rendering/ProgressRing.h"

#include "platform/layers/CAGradientLayer.h"

#include <algorithm>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double grooveWidth = 20, arcWidth = 15;

// From faint to full, once around.
Ref<CALayer> fadingRound(const UIColor& color) {
    const auto gradient = make<CAGradientLayer>();
    gradient->setType(CAGradientLayerType::conic);
    gradient->setColors({color.withAlphaComponent(0.44), color});
    gradient->setStartPoint({0.5, 0.5});
    // The round end of the arc lies a little before the top.
    gradient->setEndPoint({0.47, 0});
    return gradient;
}

} // namespace

ProgressRing::ProgressRing()
    : colors(fadingRound(UIColor::named(u"label"_s))) {
    for (const auto& [line, width] : {std::pair(groove, grooveWidth), {arc, arcWidth}}) {
        line->setFillColor(UIColor::clear());
        line->setStrokeColor(UIColor::named(u"label"_s));
        line->setStroke({.lineWidth = width, .cap = LineCap::round});
    }
    groove->setOpacity(0.1);
    arc->setStrokeEnd(0);
    layer()->addSublayer(groove);
    layer()->addSublayer(colors);
    colors->setMask(arc);
}

// The old value has to be read before the new one is set. With no end value given, the animation
// runs to the layer's own, so progress() returns the target at once while the ring still moves.
void ProgressRing::setProgress(double progress) {
    CABasicAnimation closing(u"strokeEnd"_s);
    closing.fromValue = arc->strokeEnd();
    closing.duration = 0.25;
    arc->setStrokeEnd(progress);
    arc->add(closing, u"progress"_s);
}

void ProgressRing::layoutSubviews() {
    // A stroke lies half on each side of its path: in 100 by 100 the radius is 40, and the groove
    // reaches 50, the edge.
    const double radius = (std::min(bounds().width(), bounds().height()) - grooveWidth) / 2;
    constexpr double top = -std::numbers::pi / 2;
    CGPath circle;
    circle.addArc({bounds().midX(), bounds().midY()}, radius, top, top + 2 * std::numbers::pi, true);
    for (const Ref<CALayer>& part : {Ref<CALayer>(groove), Ref<CALayer>(arc), colors})
        part->setFrame(bounds());
    groove->setPath(circle);
    arc->setPath(circle);
}
