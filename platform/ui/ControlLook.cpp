#include "platform/ui/ControlLook.h"

#include "platform/layers/CALayer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// What is small has to shrink more to be seen.
constexpr double pressedScale = 0.97, smallPressedScale = 0.94, small = 44;
constexpr double pressDuration = 0.1, releaseDuration = 0.2;
constexpr double disabledOpacity = 0.5;

// What is dark gets the colour of pressed things, what is bright darker, and what one can see through thicker. Nothing
// would tell the edges of a clear surface that has no shape.
UIColor pressed(const CALayer& layer) {
    constexpr double bright = 0.5, darker = 0.9, thicker = 0.1;
    const UIColor& surface = layer.backgroundColor();
    if (surface.isPattern()) return surface;
    if (surface.alpha() <= 0) return layer.cornerRadius() > 0 ? UIColor::gray(1, 0.08) : surface;
    if (surface.alpha() < 1) return surface.withAlphaComponent(std::min(surface.alpha() + thicker, 1.0));
    if (std::max({surface.red(), surface.green(), surface.blue()}) < bright)
        return UIColor::named(u"toolbarSelectionColor"_s);
    return {surface.red() * darker, surface.green() * darker, surface.blue() * darker};
}

double scaleOf(const CALayer& layer) {
    const CGAffineTransform transform = layer.transform().affine();
    return std::hypot(transform.a, transform.b);
}

// From how the layer looks now. A pressed look stays until it is released.
void move(CALayer& layer, const QString& property, const AnimationValue& to, bool isPressed) {
    const QString key = u"press."_s + property;
    const auto shown = layer.presentation();
    if (!isPressed && (!shown || !layer.animation(key))) return layer.removeAnimation(key);
    CABasicAnimation animation(property);
    if (shown) animation.fromValue = AnimatedProperty(property).read(*shown);
    animation.toValue = to;
    animation.duration = isPressed ? pressDuration : releaseDuration;
    animation.timingFunction = CAMediaTimingFunction::easeOut();
    animation.isRemovedOnCompletion = !isPressed;
    if (isPressed) animation.fillMode = CAMediaTimingFillMode::forwards;
    layer.add(animation, key);
}

} // namespace

void showPressed(CALayer& layer, CALayer& surface, bool isPressed) {
    const double scale = scaleOf(layer);
    const double smaller = layer.bounds().width() > small ? pressedScale : smallPressedScale;
    move(layer, u"transform.scale"_s, isPressed ? scale * smaller : scale, isPressed);
    move(surface, u"backgroundColor"_s, isPressed ? pressed(surface) : surface.backgroundColor(), isPressed);
}

void showDisabled(CALayer& layer, bool isDisabled) {
    layer.setFilters(isDisabled ? std::vector{CAFilter::colorOpacity(disabledOpacity)} : std::vector<CAFilter>());
}
