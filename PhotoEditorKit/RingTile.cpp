#include "PhotoEditorKit/RingTile.h"

#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double lineWidth = 2;

int signOf(double value) {
    return value > 0.001 ? 1 : value < -0.001 ? -1 : 0;
}

} // namespace

RingTile::RingTile()
    : surface(make<CAShapeLayer>())
    , track(make<CAShapeLayer>())
    , progress(make<CAShapeLayer>())
    , icon(make<UIImageView>())
    , number(make<UILabel>()) {
    setUserInteractionEnabled(false);
    for (const auto& part : {surface, track, progress}) {
        part->setFillColor({});
        layer()->addSublayer(part);
    }
    track->setStrokeColor(UIColor::gray(1, 0.18));
    track->setStroke({.lineWidth = lineWidth});
    progress->setStroke({.lineWidth = lineWidth, .cap = LineCap::round});
    icon->setContentMode(UIViewContentMode::center);
    number->setTextAlignment(NSTextAlignment::center);
    number->setFont(UIFont::system(15, UIFont::Weight::light));
    addSubview(icon);
    addSubview(number);
}

void RingTile::layoutSubviews() {
    const CGRect circle = bounds();
    surface->setPath(CGPath::oval(circle.insetBy(1, 1)));
    track->setPath(CGPath::oval(circle.insetBy(lineWidth / 2, lineWidth / 2)));
    icon->setFrame(circle);
    number->setFrame(circle);
    drawRing();
}

void RingTile::drawRing() {
    constexpr double top = -std::numbers::pi / 2, turn = 2 * std::numbers::pi;
    const bool isLess = shown && shown->value < 0;
    const CGRect circle = bounds();
    CGPath ring;
    ring.addArc({circle.midX(), circle.midY()}, (circle.width() - lineWidth) / 2, top, isLess ? top - turn : top + turn,
                !isLess);
    progress->setPath(ring);
}

void RingTile::show(const Contents& next) {
    if (shown == next) return;
    shown = next;
    const int sign = signOf(next.value);
    const UIColor color = sign > 0 ? UIColor::named(u"systemYellow"_s) : UIColor::gray(0.78);
    drawRing();
    progress->setStrokeEnd(next.hasRing && sign != 0 ? std::min(std::abs(next.value) / next.fullValue, 1.0) : 0);
    progress->setStrokeColor(color);
    surface->setFillColor(next.isSelected ? UIColor::gray(1, 0.14) : UIColor());

    number->setHidden(!next.showsValue);
    icon->setHidden(next.showsValue);
    const double tenths = std::round(next.value * 10);
    number->setText(decimalText(tenths / 10, std::fmod(tenths, 10) == 0 ? 0 : 1));
    number->setTextColor(sign == 0 ? UIColor::white() : color);
    icon->setImage(next.icon);
    icon->setTintColor(next.iconColor);
}
