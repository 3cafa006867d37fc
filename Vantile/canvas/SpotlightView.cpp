/*
 * Dims everything but the canvas by masking one view with a path that has a hole, and frames the
 * hole with a border. updateSpotlight() keeps the rectangle in hole, so that setRoundCorners() can
 * draw it again with other corners. setSelected() and setActive() share the one border, and each
 * overwrites its color, corners and width.
 */
#include "Vantile/canvas/SpotlightView.h"

#include "PellamFoundation/Rects.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/layers/CAShapeLayer.h"

using namespace Qt::StringLiterals;

namespace {

// Paths of square and of round corners have the same elements, so that one can turn into the other.
constexpr double almostSquare = 0.01;

const QString roundCornersKey = u"editorRoundCorners"_s;

} // namespace

SpotlightView::SpotlightView(const CGRect& frame)
    : UIView(frame)
    , spotlightMask(make<CAShapeLayer>()) {
    setUserInteractionEnabled(false);
    // The hole lies within the outer rectangle of the path, so it is enclosed twice and left out
    // of the mask.
    spotlightMask->setFillRule(FillRule::evenOdd);
    dimmingView->setFrame(bounds());
    dimmingView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    dimmingView->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s).withAlphaComponent(0.9));
    dimmingView->layer()->setMask(spotlightMask);
    addSubview(dimmingView);
    addSubview(borderView);
    setSelected(false);
}

double SpotlightView::cornerRadius() const {
    return selected ? almostSquare : defaultCornerRadius();
}

bool SpotlightView::hasRoundCorners() {
    // Corners are round until a choice has been stored.
    return UserDefaults::standard().object(roundCornersKey).boolean().value_or(true);
}

void SpotlightView::setRoundCorners(bool areRound) {
    UserDefaults::standard().set(areRound, roundCornersKey);
    // The border and the hole each take their radius when they are set, so both are set again.
    setSelected(selected);
    updateSpotlight(hole, 0);
}

double SpotlightView::defaultCornerRadius() const {
    return hasRoundCorners() ? 16 : almostSquare;
}

void SpotlightView::setSelected(bool isSelected) {
    // The hole follows at the next updateSpotlight(), which asks cornerRadius().
    selected = isSelected;
    frameCanvas(UIColor::white(), isSelected ? 0 : defaultCornerRadius(), isSelected);
}

void SpotlightView::setActive(bool isActive) {
    frameCanvas(UIColor::named(u"magnetColor"_s), defaultCornerRadius(), isActive);
}

void SpotlightView::frameCanvas(const UIColor& color, double cornerRadius, bool isVisible) {
    CALayer& border = *borderView->layer();
    border.setBorderColor(color);
    border.setCornerRadius(cornerRadius);
    border.setBorderWidth(isVisible ? 2 : 0);
}

void SpotlightView::updateSpotlight(const CGRect& rect, double duration) {
    hole = rect;
    const CGPoint middle = ::center(rect);
    // Moves the middle to the origin, transforms there and moves back, so that turning and zooming
    // leave the middle in place.
    const auto aroundMiddle = CGAffineTransform::translation(-middle.x, -middle.y)
                                  .concatenating(pathTransform)
                                  .concatenating(CGAffineTransform::translation(middle.x, middle.y));
    CGPath path = CGPath::roundedRect(rect, cornerRadius()).applying(aroundMiddle);
    // Added after the transform, because the outer rectangle must keep covering the whole view.
    path.append(CGPath::rect(bounds()));

    // Read before the animations are removed, so that a new move starts from the path now on
    // screen and does not jump.
    const auto shown = spotlightMask->presentation();
    spotlightMask->removeAllAnimations();
    if (duration > 0 && shown) {
        CABasicAnimation move(u"path"_s);
        if (const auto& shape = std::get<ShapeValues>(shown->kind).path) move.fromValue = *shape;
        move.toValue = path;
        move.duration = duration;
        move.timingFunction = CAMediaTimingFunction::easeInEaseOut();
        spotlightMask->add(move, u"path"_s);
    }
    // The animation only covers this value for a while; it is what remains afterwards.
    spotlightMask->setPath(path);
    // Bounds and center are set instead of the frame, which is not usable on a view with a
    // transform.
    borderView->setBounds({{}, rect.size});
    borderView->setCenter(middle);
    borderView->setTransform(pathTransform);
}
