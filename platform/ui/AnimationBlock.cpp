#include "platform/ui/AnimationBlock.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/MainLoop.h"
#include "platform/ui/UIView.h"

#include <array>
#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

bool areEnabled = true;

// The last movement of the spring that is still seen: a thousandth of the way.
constexpr double rest = 0.001;

// How long a spring swings or creeps until it rests, at a frequency of 1.
double restingTime(double damping) {
    if (damping < 1) return -std::log(rest * std::sqrt(1 - damping * damping)) / damping;
    if (damping == 1) return 9.23;
    const double creep = std::sqrt(damping * damping - 1);
    return std::log((damping + creep) / (2 * creep * rest)) / (damping - creep);
}

} // namespace

AnimationBlock* AnimationBlock::innermost = nullptr;

AnimationBlock::Ending::~Ending() {
    if (completion)
        MainLoop::post([completion = std::move(completion), isFinished = isFinished] { completion(isFinished); });
}

AnimationBlock::AnimationBlock(const UIViewAnimation& how, bool hasKeyframes, std::function<void(bool)> completion)
    : outer(std::exchange(innermost, this))
    , how(how)
    , hasKeyframes(hasKeyframes)
    , ending(std::make_shared<Ending>()) {
    ending->completion = std::move(completion);
}

AnimationBlock::~AnimationBlock() {
    innermost = outer;
    for (auto& [place, track] : tracks) {
        CAKeyframeAnimation animation(key(place.second));
        track.values.push_back(track.values.back());
        track.times.push_back(1);
        animation.timingFunctions.assign(track.values.size() - 1, how.curve);
        animation.values = std::move(track.values);
        animation.keyTimes = std::move(track.times);
        add(*track.layer, place.second, animation);
    }
}

const UIViewAnimation* AnimationBlock::animation() {
    return innermost && areEnabled && innermost->how.duration > 0 ? &innermost->how : nullptr;
}

void AnimationBlock::withKeyframe(double start, double duration, const std::function<void()>& work) {
    const auto before = std::pair(keyframeStart, keyframeEnd);
    keyframeStart = start;
    keyframeEnd = start + duration;
    work();
    std::tie(keyframeStart, keyframeEnd) = before;
}

const QString& AnimationBlock::key(Property property) {
    static const std::array<QString, 9> keys{u"position"_s,  u"bounds"_s,          u"transform"_s,
                                             u"opacity"_s,   u"backgroundColor"_s, u"path"_s,
                                             u"fillColor"_s, u"colors"_s,          u"locations"_s};
    return keys[std::size_t(property)];
}

void AnimationBlock::animate(CALayer& layer, Property property, bool isEqual, const AnimationValue& next,
                             const std::function<void()>& store) {
    const QString& name = key(property);
    const auto shown = layer.presentation();
    if (!areEnabled || !shown || how.duration <= 0) {
        if (isEqual) return;
        store();
        layer.removeAnimation(name);
        return;
    }
    const AnimationValue from = AnimatedProperty(name).read(*shown);
    if (hasKeyframes) {
        if (isEqual) return;
        store();
        auto& track = tracks[{&layer, property}];
        if (!track.layer) {
            track = {Ref<CALayer>(&layer), {from}, {0}};
        }
        track.values.push_back(track.values.back());
        track.times.push_back(keyframeStart);
        track.values.push_back(next);
        track.times.push_back(keyframeEnd);
        return;
    }
    // Others look for the movement of a position to join in, even if only the size changes.
    if (isEqual && (property != Property::position || layer.animation(name))) return;
    store();
    const auto animation = movement(property);
    animation->fromValue = from;
    animation->toValue = next;
    add(layer, property, *animation);
}

Ref<CABasicAnimation> AnimationBlock::movement(Property property) const {
    if (!how.springDamping) {
        const auto animation = make<CABasicAnimation>(key(property));
        animation->timingFunction = how.curve;
        return animation;
    }
    const auto animation = make<CASpringAnimation>(key(property));
    const double damping = std::max(*how.springDamping, 0.01);
    // So stiff that it rests when the time is over.
    const double frequency = restingTime(damping) / how.duration;
    animation->stiffness = frequency * frequency;
    animation->damping = 2 * damping * frequency;
    animation->initialVelocity = how.springVelocity;
    return animation;
}

void AnimationBlock::add(CALayer& layer, Property property, CAPropertyAnimation& animation) const {
    animation.duration = how.duration;
    animation.repeatCount = how.repeatCount;
    animation.autoreverses = how.autoreverses;
    if (how.delay > 0) {
        animation.beginTime = layer.convertTime(Clock::current().mediaTime()) + how.delay;
        animation.fillMode = CAMediaTimingFillMode::backwards;
    }
    // Released when it stops, since a picture that is still on screen may keep the animation itself.
    animation.didStop = [ending = ending](bool isFinished) mutable {
        if (ending && !isFinished) ending->isFinished = false;
        ending = nullptr;
    };
    layer.add(animation, key(property));
}

UIViewAnimation UIViewAnimation::spring(double response, double damping) {
    return {.duration = restingTime(damping) * response / (2 * std::numbers::pi), .springDamping = damping};
}

void UIView::animate(double duration, const std::function<void()>& changes, std::function<void(bool)> completion) {
    animate(UIViewAnimation{.duration = duration}, changes, std::move(completion));
}

void UIView::animate(const UIViewAnimation& how, const std::function<void()>& changes,
                     std::function<void(bool)> completion) {
    const AnimationBlock block(how, false, std::move(completion));
    changes();
}

void UIView::animateKeyframes(const UIViewAnimation& how, const std::function<void()>& changes,
                              std::function<void(bool)> completion) {
    const AnimationBlock block(how, true, std::move(completion));
    changes();
}

void UIView::addKeyframe(double relativeStart, double relativeDuration, const std::function<void()>& changes) {
    if (AnimationBlock* block = AnimationBlock::open()) {
        block->withKeyframe(relativeStart, relativeDuration, changes);
    } else {
        changes();
    }
}

void UIView::performWithoutAnimation(const std::function<void()>& changes) {
    const bool before = std::exchange(areEnabled, false);
    changes();
    areEnabled = before;
}

bool UIView::areAnimationsEnabled() {
    return areEnabled;
}

void UIView::setAnimationsEnabled(bool isEnabled) {
    areEnabled = isEnabled;
}
