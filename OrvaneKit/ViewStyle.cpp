/*
 * Holds the styling steps that need more than one setter, as plain functions on a view. The chains
 * in the header pass them on by pointer, so this code is not repeated for each type of chain.
 */
#include "OrvaneKit/ViewStyle.h"

#include "OrvaneKit/ColorTexts.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIButton.h"

namespace {

void addGradient(UIView& view, const std::vector<UIColor>& colors, CGPoint start, CGPoint end, double radius) {
    const auto gradient = make<CAGradientLayer>();
    gradient->setColors(colors);
    gradient->setStartPoint(start);
    gradient->setEndPoint(end);
    gradient->setCornerRadius(radius);
    // Index 0 puts the gradient beneath the sublayers that are there, those of subviews included.
    // A second call adds another layer.
    view.layer()->insertSublayer(gradient, 0);
}

} // namespace

void styling::roundCorners(UIView& view, double radius, std::optional<Direction> direction) {
    view.layer()->setCornerRadius(radius);
    if (direction) {
        // Without a direction the choice of corners stays as an earlier call left it.
        view.layer()->setMaskedCorners(*direction == Direction::top ? CornerMask::topLeft | CornerMask::topRight
                                                                    : CornerMask::bottomLeft | CornerMask::bottomRight);
    }
    if (direction || dynamic_cast<UIButton*>(&view)) view.setClipsToBounds(true);
}

void styling::roundEnds(UIView& view) {
    // Waiting layout has to run first, as the radius is taken from the size: a height of 44 gives
    // 22.
    view.layoutIfNeeded();
    view.setFrame({{}, view.bounds().size});
    view.layer()->setCornerRadius(view.frame().height() / 2);
    view.setClipsToBounds(true);
}

void styling::castShadow(UIView& view) {
    // A shadow falls outside of the bounds, where clipping would cut it off.
    view.setClipsToBounds(false);
    view.layer()->setShadowColor(UIColor::black());
    view.layer()->setShadowRadius(10);
    view.layer()->setShadowOpacity(0.2);
}

void styling::addDiagonalGradient(UIView& view, const QString& first, const QString& second) {
    addGradient(view, {hexColorOrClear(first), hexColorOrClear(second)}, {0, 0}, {1, 1}, 22);
}

void styling::addHorizontalGradient(UIView& view, const QString& first, const QString& second) {
    addGradient(view, {colorFromHex(first), colorFromHex(second)}, {0.25, 0.5}, {0.75, 0.5}, 16);
}
