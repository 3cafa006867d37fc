/*
 * Plays the comings and goings of a slide's parts as animations on their layers. The moves stay
 * attached after they end, so appear() first clears away what an earlier disappear() left behind.
 * The progress bar keeps no record of its step: its three methods have to be called in order,
 * since each begins where the one before ended.
 */
#include "Vantile/onboarding/AnimatedOnboardingViews.h"

#include "Vantile/onboarding/LayerMoves.h"

#include <numbers>

namespace {

constexpr double halfSecond = 0.5;

// Whatever it did before. What follows begins clear.
CALayer& startedAnew(const UIView& view) {
    // Without this the half turn from disappear() would still hold, and a title shown again would
    // stand upside down.
    view.layer()->removeAllAnimations();
    view.layer()->setOpacity(1);
    return *view.layer();
}

Ref<CALayer> bar(const char* name, double width, double alpha) {
    const auto bar = make<CALayer>();
    bar->name = QString::fromLatin1(name);
    bar->setFrame({0, 0, width, OnboardingProgressView::size.height});
    bar->setCornerRadius(OnboardingProgressView::size.height / 2);
    bar->setBackgroundColor(UIColor::white().withAlphaComponent(alpha));
    return bar;
}

} // namespace

void OnboardingTitleView::appear(double delay) {
    CALayer& layer = startedAnew(*this);
    // The layer's own opacity is already 1. Filling backwards as well keeps a delayed subtitle
    // clear and 100 points to the side for its half second of waiting, instead of showing it at
    // once.
    constexpr auto both = CAMediaTimingFillMode::both;
    spring(layer, {.keyPath = "opacity", .from = 0, .to = 1, .delay = delay, .fillMode = both}, "appearing");
    spring(layer, {.keyPath = "transform.translation.x", .from = 100, .to = 0, .delay = delay, .fillMode = both},
           "coming");
}

void OnboardingTitleView::disappear() {
    spring(*layer(), {.keyPath = "transform.rotation.z", .from = 0, .to = std::numbers::pi}, "turning");
    ease(*layer(), {.keyPath = "opacity", .from = 1, .to = 0, .duration = halfSecond}, "fading");
}

void OnboardingImageView::appear() {
    CALayer& layer = startedAnew(*this);
    // The angle is in radians: 3 is about 172 degrees, so the picture comes in almost upside down.
    spring(layer, {.keyPath = "transform.rotation.z", .from = 3, .to = 0}, "turning");
    ease(layer, {.keyPath = "opacity", .from = 0, .to = 1, .duration = halfSecond}, "appearing");
    spring(layer, {.keyPath = "transform.scale.xy", .from = 0, .to = 1, .duration = 1.015112, .stiffness = 77},
           "growing");
}

void OnboardingImageView::disappear() {
    spring(*layer(), {.keyPath = "transform.translation.x", .from = 0, .to = -600}, "leaving");
    // Shares its key with the turn in appear(), so it replaces that one, even if it is still
    // running.
    spring(*layer(), {.keyPath = "transform.rotation", .from = 0, .to = std::numbers::pi}, "turning");
}

OnboardingProgressView::OnboardingProgressView()
    : UIView({{}, size})
    , sLayer(bar("s", 32, 1)) {
    layer()->addSublayer(bar("back", size.width, 0.16));
    // Clear in its own value, so the bar stays unseen until showFirst() lays a lasting opacity of
    // 1 over it.
    sLayer->setOpacity(0);
    layer()->addSublayer(sLayer);
}

void OnboardingProgressView::showFirst() {
    ease(*sLayer, {.keyPath = "opacity", .from = 0, .to = 1, .duration = halfSecond}, "appearing");
    spring(*sLayer, {.keyPath = "transform.scale.xy", .from = 0, .to = 1}, "growing");
}

void OnboardingProgressView::moveToSecond() {
    spring(*sLayer, {.keyPath = "transform.rotation.z", .from = 0, .to = std::numbers::pi}, "turning");
    // A step is the bar's width of 32 and a gap of 3.
    spring(*sLayer, {.keyPath = "transform.translation.x", .from = 0, .to = 35}, "moving");
}

void OnboardingProgressView::moveToThird() {
    // Minus half a turn looks the same as the plus half turn where the second step ended, so the
    // bar goes on turning the same way without a jump.
    spring(*sLayer, {.keyPath = "transform.rotation.z", .from = -std::numbers::pi, .to = 0}, "turning");
    spring(*sLayer, {.keyPath = "transform.translation.x", .from = 35, .to = 70}, "moving");
}
