/*
 * Turns an effect and a layer's bounds into Core Animation objects. makeAnimation asks unlimited,
 * which answers entrances and exits with one basic animation and passes everything else to loop,
 * where the pieces from loopParts are put in a group. loopRound is a table of its own: its lengths
 * and calm moments are worked out from the durations and values in loopParts, so a change there
 * has to be repeated in it.
 */
#include "Vantile/items/AnimationEffect.h"

#include "PellamFoundation/Timing.h"
#include "platform/layers/CAAnimation.h"

#include <limits>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

using enum AnimationEffect;

constexpr double endless = std::numeric_limits<double>::infinity();
constexpr double pi = std::numbers::pi;

CATransform3D scaled(double scale) {
    return CATransform3D::scale(scale, scale, 1);
}

// A fifth of the size, moved away from the middle.
CATransform3D smallAt(double x, double y) {
    // The scale applies first and the shift after it, so the shift is not shrunk. With x = 50 for
    // a layer 100 wide, the middle of the small one lies on the right edge.
    return CATransform3D::translation(x, y, 0).scaledBy(0.2, 0.2, 1);
}

// Sets no duration; makeAnimation or endlessChange does that. Without a timing function the change
// runs evenly.
Ref<CABasicAnimation> change(const char* keyPath, const AnimationValue& from, const AnimationValue& to,
                             std::optional<CAMediaTimingFunction> timing = std::nullopt) {
    auto animation = make<CABasicAnimation>(QString::fromLatin1(keyPath));
    animation->fromValue = from;
    animation->toValue = to;
    animation->timingFunction = timing;
    return animation;
}

Ref<CABasicAnimation> endlessChange(const char* keyPath, const AnimationValue& from, const AnimationValue& to,
                                    double duration, bool autoreverses = false) {
    auto animation = change(keyPath, from, to);
    animation->duration = duration;
    // The way back takes as long again: 0.5 seconds with autoreverses makes a round of one second.
    animation->autoreverses = autoreverses;
    animation->repeatCount = endless;
    return animation;
}

// Needs as many key times as values, rising from 0 to 1. They are shares of the duration: 0.5 in a
// round of half a second is reached after 0.25 seconds.
Ref<CAKeyframeAnimation> endlessKeyframes(const char* keyPath, const std::vector<double>& values,
                                          const std::vector<double>& keyTimes, double duration) {
    auto animation = make<CAKeyframeAnimation>(QString::fromLatin1(keyPath));
    animation->values.assign(values.begin(), values.end());
    animation->keyTimes = keyTimes;
    animation->duration = duration;
    animation->repeatCount = endless;
    return animation;
}

// An animation that changes opacity by zero, so that the caller gets an object to time even when
// there is no effect.
Ref<CABasicAnimation> nothing() {
    auto animation = make<CABasicAnimation>(u"opacity"_s);
    animation->byValue = 0;
    return animation;
}

std::vector<Ref<CAAnimation>> vibrations(const CGRect& bounds) {
    const std::vector<double> keyTimes{0, 0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1};
    // One for each key time, in twentieths of the width and height. With the middle at 100 and a
    // width of 200, a jolt of 1 puts the layer at 110.
    const double jolts[] = {1, -1, 0.5, 1, -0.5, -1, -1, 1, 1 / 3.0, 1, -1};
    std::vector<double> x, y;
    for (const double jolt : jolts) {
        x.push_back(bounds.midX() + jolt * bounds.width() / 20);
        y.push_back(bounds.midY() + jolt * bounds.height() / 20);
    }
    // The two directions take different times, so the path only repeats after 1.2 seconds.
    return {endlessKeyframes("position.x", x, keyTimes, 0.4), endlessKeyframes("position.y", y, keyTimes, 0.3)};
}

std::vector<Ref<CAAnimation>> loopParts(AnimationEffect effect, const CGRect& bounds) {
    switch (effect) {
    case blink: {
        const auto opacity = endlessChange("opacity", 0, 1, 0.25);
        opacity->timingFunction = CAMediaTimingFunction::linear();
        return {opacity};
    }
    case beat:
        // Grows from 0.8 to 1.2 in half a second and shrinks again, passing its true size after
        // 0.25 seconds: the calm moment in loopRound.
        return {endlessChange("transform", scaled(0.8), scaled(1.2), 0.5, true)};
    case vibration:
        return vibrations(bounds);
    case spin: {
        const auto turn = endlessChange("transform.rotation.z", {}, {}, 1);
        // Added to the angle that the layer has already, which is why both ends are left empty.
        turn->byValue = 2 * pi;
        turn->fillMode = CAMediaTimingFillMode::forwards;
        return {turn};
    }
    case ping: {
        const auto opacity = endlessChange("opacity", 1, 0, 0.5);
        opacity->timingFunction = CAMediaTimingFunction::linear();
        // Grows while it fades. After 0.15 seconds, the moment loopRound names, it has 0.44 of its
        // size and an opacity of 0.7.
        return {endlessChange("transform", scaled(0.2), CATransform3D(), 0.5), opacity};
    }
    case shake:
        // The swings get smaller and end at 0, but the next round starts at -10 at once. So the
        // calm moment is just before the end, at 0.499 of 0.5 seconds.
        return {endlessKeyframes("transform.translation.x", {-10, 10, -8, 8, -5, 5, 0},
                                 {0, 0.16, 0.32, 0.48, 0.64, 0.8, 1}, 0.5)};
    case heartbeat: {
        const auto scale = endlessKeyframes("transform.scale", {1, 1.15, 1, 1.15, 1}, {0, 0.3, 0.6, 0.9, 1}, 1);
        scale->timingFunction = CAMediaTimingFunction::easeInEaseOut();
        return {scale};
    }
    case bounce: {
        const auto jump = endlessKeyframes("position.y", {0, -10, 0, -5, 0}, {0, 0.2, 0.5, 0.75, 1}, 0.5);
        // Makes the values offsets from where the layer is. Otherwise it would jump to the top of
        // its parent.
        jump->isAdditive = true;
        return {jump};
    }
    case glow:
        return {endlessChange("transform.scale", 1, 1.1, 1, true), endlessChange("opacity", 0.8, 1, 1, true)};
    case stretchs: {
        const auto width = endlessKeyframes("transform.scale.x", {1, 1.2, 0.8, 1.1, 1}, {0, 0.25, 0.5, 0.75, 1}, 1);
        width->timingFunction = CAMediaTimingFunction::easeInEaseOut();
        return {width};
    }
    case neonGlow:
        return {endlessChange("shadowRadius", 40, 55, 0.8, true), endlessChange("shadowOpacity", 1, 0.6, 0.8, true)};
    default:
        return {};
    }
}

Ref<CAAnimationGroup> loop(AnimationEffect effect, const CGRect& bounds) {
    auto group = make<CAAnimationGroup>();
    group->animations = loopParts(effect, bounds);
    if (effect != neonGlow) group->fillMode = CAMediaTimingFillMode::forwards;
    // Only these two repeat as groups. Other groups end with their own duration, although their
    // parts would go on.
    if (effect == glow || effect == neonGlow) group->repeatCount = endless;
    group->autoreverses = effect == neonGlow;
    return group;
}

Ref<CAAnimation> unlimited(AnimationEffect effect, const CGRect& bounds) {
    const double x = bounds.midX(), y = bounds.midY();
    // For bounds that begin at zero and are 200 wide, the middle is 100 and right is 300: the
    // layer starts with its left edge at 200, where its right edge will come to rest. On the other
    // side, -x puts its right edge at 0.
    const double right = x + bounds.maxX(), bottom = y + bounds.maxY();
    const double w = bounds.width() / 2, h = bounds.height() / 2;
    const CATransform3D none3D;

    switch (effect) {
    case none:
    case fade:
        return nothing();
    case fadeIn:
        return change("opacity", 0.1, 1, CAMediaTimingFunction::linear());
    case fadeOut:
        return change("opacity", 1, 0.1, CAMediaTimingFunction::linear());
    case slideLeftIn:
        return change("position.x", -x, x, easeInOutQuad);
    case slideLeftOut:
        return change("position.x", x, -x, easeInOutQuad);
    case slideRightIn:
        return change("position.x", right, x, easeInOutQuad);
    case slideRightOut:
        return change("position.x", x, right, easeInOutQuad);
    case slideDownIn:
        return change("position.y", -y, y, easeInOutQuad);
    case slideDownOut:
        return change("position.y", y, -y, easeInOutQuad);
    case slideUpIn:
        return change("position.y", bottom, y, easeInOutQuad);
    case slideUpOut:
        return change("position.y", y, bottom, easeInOutQuad);
    case scaleCenterUp:
        return change("transform", scaled(0.2), none3D);
    case scaleCenterDown:
        return change("transform", none3D, scaled(0.2));
    case scale00Up:
        return change("transform", smallAt(w, h), none3D);
    case scale00Down:
        return change("transform", none3D, smallAt(w, h));
    case scale01Up:
        return change("transform", smallAt(-w, h), none3D);
    case scale01Down:
        return change("transform", none3D, smallAt(-w, h));
    case scale10Up:
        return change("transform", smallAt(w, -h), none3D);
    case scale10Down:
        return change("transform", none3D, smallAt(w, -h));
    case scale11Up:
        return change("transform", smallAt(-w, -h), none3D);
    case scale11Down:
        return change("transform", none3D, smallAt(-w, -h));
    case rotateHorizontalIn:
        // A quarter turn shows the layer from its edge, where it has no visible width, so it seems
        // to come from nothing.
        return change("transform.rotation.x", pi / 2, 0);
    case rotateHorizontalOut:
        return change("transform.rotation.x", 0, pi / 2);
    case rotateVerticalIn:
        return change("transform.rotation.y", pi / 2, 0);
    case rotateVerticalOut:
        return change("transform.rotation.y", 0, pi / 2);
    case rotateZIn:
        // Both ends look upright. It turns because the angle is animated as a number; two
        // transforms would be equal and nothing would move.
        return change("transform.rotation.z", 2 * pi, 0);
    case rotateZOut:
        return change("transform.rotation.z", 0, 2 * pi);
    default:
        // The loops arrive here. An effect that loopParts doesn't know gives an empty group.
        return loop(effect, bounds);
    }
}

} // namespace

Ref<CAAnimation> makeAnimation(AnimationEffect effect, const CGRect& bounds) {
    const auto animation = unlimited(effect, bounds);
    // For a group this is the time after which its parts are cut off, however often they repeat.
    animation->duration = 1;
    return animation;
}

LoopRound loopRound(AnimationEffect loop) {
    switch (loop) {
    case blink:
        // Opacity rises evenly from 0 to 1, so at 0.225 of 0.25 seconds it is 0.9, shortly before
        // it falls back to 0.
        return {0.25, 0.225};
    case beat:
        return {1, 0.25};
    case ping:
        return {0.5, 0.15};
    case shake:
        return {0.5, 0.499};
    case bounce:
        return {0.5, 0};
    case spin:
    // These start and end their round at the layer's own angle or size, so its very beginning is
    // calm.
    case heartbeat:
    case stretchs:
        return {1, 0};
    // Vibration and the two glows come here as well: they move, but any moment of theirs is taken
    // as calm.
    default:
        return {};
    }
}
