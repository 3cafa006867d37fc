/*
 * Lets a drag across a screen lead back to the one before. willShow gives screens above the first
 * a pan recogniser that calls the inherited dragged; the other overrides decide whether a drag may
 * begin, whether it leads back once let go, and how the screens move.
 */
#include "OrvaneKit/SwipeBackNavigation.h"

#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIView.h"

#include <algorithm>
#include <cmath>

namespace {

// Tells that a screen has its recogniser.
class SwipeBackPanGestureRecognizer final : public UIPanGestureRecognizer {
public:
    using UIPanGestureRecognizer::UIPanGestureRecognizer;
};

} // namespace

UINavigationController::Movement SwipeBackNavigation::movement(bool followsDrag) const {
    constexpr double lowerScreenWay = 60;
    // A part of the screen's width: 60 of 400 gives 0.15.
    const double depth = lowerScreenWay / UIScreen::main().bounds().width();
    // What a finger leaves over goes on as evenly as it came.
    if (followsDrag) return {{.duration = 0.35, .curve = CAMediaTimingFunction::linear()}, depth};
    return {{.duration = 0.5, .springDamping = 1}, depth};
}

void SwipeBackNavigation::willShow(UIViewController& controller) {
    const Ref<UIView>& screen = controller.view();
    const auto& recognizers = screen->gestureRecognizers();
    // The stack must hold a screen by now, as front() of an empty one is undefined. The first
    // screen has none to go back to.
    const bool isFirst = viewControllers().front().get() == &controller;
    const bool isWired = std::any_of(recognizers.begin(), recognizers.end(), [](const auto& each) {
        return as<SwipeBackPanGestureRecognizer>(each) != nullptr;
    });
    // A screen that is shown again keeps its recogniser, and a second one would handle the same
    // drag twice.
    if (isFirst || isWired) return;
    const auto pan = make<SwipeBackPanGestureRecognizer>(this, &SwipeBackNavigation::dragged);
    pan->delegate = this;
    screen->addGestureRecognizer(pan);
    screen->layer()->setShadowRadius(5);
    screen->layer()->setShadowOpacity(0.2);
}

bool SwipeBackNavigation::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    // The cast holds as long as this object is the delegate of pan recognisers only.
    const CGPoint way = static_cast<const UIPanGestureRecognizer&>(recognizer).translationIn(nullptr);
    // Steeper drags are left to the contents: a way of (30, 10) may begin, one of (10, 30) may
    // not.
    return mayDragBack() && std::abs(way.y) <= std::abs(way.x);
}

bool SwipeBackNavigation::goesBack(double part, double velocity) const {
    constexpr double flick = 300;
    // A quick flick decides by its direction, a slower drag by the way it has come. A part of 0.2
    // at 350 goes back, 0.8 at -400 stays, and at 0 it takes more than half.
    return velocity > flick || (velocity >= -flick && part > 0.5);
}
