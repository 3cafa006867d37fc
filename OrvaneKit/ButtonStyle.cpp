/*
 * Holds the changes to a button that take more than one setter: spacing, melting images, the
 * answer to a finger, shimmer and stacking. Both ways of answering a finger share one listener and
 * differ only in what they do on press and release.
 */
#include "OrvaneKit/ButtonStyle.h"

#include "OrvaneKit/Haptics.h"

#include <limits>

namespace {

constexpr double dissolve = 0.28;

// Hears of all events of touch, so that the button comes back however the touch ends. The closures of single events
// stay free for others.
void follow(UIButton& button, std::function<void(UIView&)> press, std::function<void(UIView&)> release) {
    button.onEvent(UIControlEvents::allTouchEvents,
                   [press = std::move(press), release = std::move(release)](UIControl& touched, const UIEvent*) {
                       // The transform itself remembers the press. So `press` has to leave one
                       // that is not the identity, and `release` has to restore the identity.
                       // Events that do not change the highlight then do nothing.
                       const bool isPressed = !touched.transform().isIdentity();
                       if (isPressed == touched.isHighlighted()) return;
                       (isPressed ? release : press)(touched);
                   });
}

void scaleTo(UIView& view, double scale) {
    UIView::animate({.duration = 0.15, .curve = CAMediaTimingFunction::easeIn()},
                    [&] { view.setTransform(CGAffineTransform::scale(scale, scale)); });
}

} // namespace

void styling::setImageTitleSpacing(UIButton& button, double spacing, double padding) {
    // With a spacing of 10 and a padding of 4, the image moves 5 to the left and the title 5 to
    // the right. The content inset of 9 makes room for that and leaves 4 at each end.
    const double half = spacing / 2;
    button.setContentEdgeInsets({0, half + padding, 0, half + padding});
    button.setImageEdgeInsets({0, -half, 0, half});
    button.setTitleEdgeInsets({0, half, 0, -half});
}

void styling::setImageAnimated(UIButton& button, const Ref<UIImage>& image) {
    UIView::crossDissolve(&button, dissolve, [&] { button.setImage(image); });
}

void styling::refreshImageAnimated(UIButton& button) {
    UIView::crossDissolve(&button, dissolve, [&] { button.imageView()->setNeedsDisplay(); });
}

void styling::followFinger(UIButton& button) {
    follow(button, animatePressDown, animatePressUp);
}

void styling::followFingerClosely(UIButton& button, bool vibrates) {
    const auto press = [vibrates](UIView& view) {
        scaleTo(view, 0.911);
        if (vibrates) Vibrate(VibroStyle::minimal);
    };
    follow(button, press, [](UIView& view) { scaleTo(view, 1); });
}

void styling::shimmer(UIButton& button, double duration) {
    button.layoutIfNeeded();
    startShimmer(button, duration);
}

void styling::bringAboveAll(UIButton& button, bool isTopmost) {
    // With false the present position stays, so this does not take a button down again.
    if (isTopmost) button.layer()->setZPosition(std::numeric_limits<double>::max());
}
