/*
 * Keeps the look, mask, times and effects of an element and turns them into layer animations for
 * an exported film. Observers set in the constructor keep the enabled flags in step with the
 * values. restingTime picks a moment for a still from arrival, departure and the rhythm of the
 * loop. For the export, addExportAnimations lays the effects on a layer, and either the gate or
 * the opacity animations of a gated group hide it outside its time.
 */
#include "Vantile/items/BaseAdditionalInfo.h"

#include "Vantile/items/Described.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/Coder.h"
#include "platform/layers/CALayer.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Longer than any page.
constexpr double fiveMinutes = 300;

void follow(Published<bool>& flag, bool isOn) {
    if (flag != isOn) flag = isOn;
}

void hide(CAKeyframeAnimation& animation, double from, double duration) {
    // Two equal keyframes hold the opacity at zero for the whole duration.
    animation.values = {0, 0};
    animation.keyTimes = {0, 1};
    animation.beginTime = from;
    animation.duration = duration;
}

} // namespace

BaseAdditionalInfo::BaseAdditionalInfo() {
    // Then no observer is set, and the flags do not follow the values.
    if (OnlyStored::isSo()) return;
    alpha.didSet([this] { follow(alphaIsEnabled, alpha != 1.0); });
    cornerRadius.didSet([this] { follow(roundingIsEnabled, cornerRadius > 0); });
    mask.didSet([this] { follow(maskIsEnabled, mask != nullptr); });
    animationIn.didSet([this] { updateAnimationIsEnabled(); });
    animationOut.didSet([this] { updateAnimationIsEnabled(); });
    animationLoop.didSet([this] { updateAnimationIsEnabled(); });
}

void BaseAdditionalInfo::updateAnimationIsEnabled() {
    constexpr auto none = AnimationEffect::none;
    // One flag stands for three effects, so all three are looked at: removing the entrance must
    // not turn it off while a loop remains.
    follow(animationIsEnabled, animationIn != none || animationOut != none || animationLoop != none);
}

bool BaseAdditionalInfo::hasNewShadow() const {
    // Colour and opacity don't count: a shadow that is off and differs only in these is still new.
    return !shadowEnabled && shadowOffset == usualShadowOffset && shadowRadius == usualShadowRadius;
}

CMTime BaseAdditionalInfo::shownFrom() const {
    // Up to a millisecond counts as the very beginning, so that a rounding error does not hide the
    // first moment.
    return startTime->seconds() > 0.001 ? startTime.get() : CMTime::zero;
}

double BaseAdditionalInfo::arrival() const {
    // A duration is kept even without an effect, and then must not count.
    return startTime->seconds() + (animationIn == AnimationEffect::none ? 0 : animationInDuration.get());
}

double BaseAdditionalInfo::departure() const {
    return endTime->seconds() - (animationOut == AnimationEffect::none ? 0 : animationOutDuration.get());
}

double BaseAdditionalInfo::restingTime(double time) const {
    // A short stay may have to leave before it has arrived: from 2 to 3 with 0.8 seconds each way
    // gives 2.8 and 2.2. `last` is raised to 2.8 then, as clamp needs its limits in order.
    const double first = arrival(), last = std::max(first, departure()), resting = std::clamp(time, first, last);
    const auto [length, calm] = loopRound(animationLoop);
    if (length == 0) return resting;
    constexpr double rounding = 0.001;
    const double start = movesFrom() + calm;
    // The first calm moment at or after `resting`. With a round of 1, a start of 0.25 and
    // `resting` 1.6 it is 2.25. The millisecond taken off lets 1.2505 count as 1.25 instead of
    // waiting for a whole round.
    const double next = start + std::ceil((resting - start - rounding) / length) * length;
    // No earlier, or what begins at that time would be gone.
    if (next <= last) return std::max(next, resting);
    // Too late, so one round back: with `last` at 2, 2.25 becomes 1.25. If that lies before the
    // arrival, no calm moment fits and the time stays as it is.
    return next - length >= first ? next - length : resting;
}

void BaseAdditionalInfo::copySettings(const BaseAdditionalInfo& other) {
    // The enabled flags are not copied here or in copyStyle; they follow through the observers.
    copyStyle(other);
    mask = other.mask;
    maskTransform = other.maskTransform;
    maskIsInverted = other.maskIsInverted;
    maskIsHidden = other.maskIsHidden;
    timeInitialized = other.timeInitialized;
    startTime = other.startTime;
    endTime = other.endTime;
    playedBefore = other.playedBefore;
}

// Leaves out the mask and the times of the element, but takes the durations of its effects along.
void BaseAdditionalInfo::copyStyle(const BaseAdditionalInfo& other) {
    alpha = other.alpha;
    shadowEnabled = other.shadowEnabled;
    shadowColor = other.shadowColor;
    shadowOpacity = other.shadowOpacity;
    shadowOffset = other.shadowOffset;
    shadowRadius = other.shadowRadius;
    isRounded = other.isRounded;
    cornerRadius = other.cornerRadius;
    animationIn = other.animationIn;
    animationInDuration = other.animationInDuration;
    animationOut = other.animationOut;
    animationOutDuration = other.animationOutDuration;
    animationLoop = other.animationLoop;
}

Ref<CAAnimationGroup> BaseAdditionalInfo::makeAnimationGroup(const std::vector<Ref<CAAnimation>>& animations,
                                                             bool gated) const {
    auto group = make<CAAnimationGroup>();
    if (gated) group->animations.push_back(startTimeOpacityAnimation());
    group->animations.insert(group->animations.end(), animations.begin(), animations.end());
    // Comes last so that it covers any opacity effect that is still running at the end.
    if (gated) group->animations.push_back(endTimeOpacityAnimation());
    // To Core Animation a begin time of plain zero means now, so the start of the film needs this
    // constant.
    group->beginTime = AVCoreAnimationBeginTimeAtZero;
    group->duration = fiveMinutes;
    return group;
}

Ref<CAKeyframeAnimation> BaseAdditionalInfo::startTimeOpacityAnimation() const {
    auto animation = make<CAKeyframeAnimation>(u"opacity"_s);
    const double start = shownFrom().seconds();
    // For a start at 2 the opacity is zero from 0 to 2. If there is nothing to hide, the animation
    // goes back without values and has no effect.
    if (timeInitialized && start > 0) hide(*animation, 0, start);
    return animation;
}

Ref<CAKeyframeAnimation> BaseAdditionalInfo::endTimeOpacityAnimation() const {
    auto animation = make<CAKeyframeAnimation>(u"opacity"_s);
    const double end = endTime->seconds();
    // An end of zero means that there is none. Otherwise it hides from there until the group is
    // over.
    if (timeInitialized && end > 0) hide(*animation, end, fiveMinutes);
    return animation;
}

// Later animations hide earlier ones of the same property. As on the canvas, the loop gives way to the entrance and the
// exit, and goes on between them.
void BaseAdditionalInfo::addExportAnimations(CALayer& layer, const CGRect& frame) const {
    constexpr double zero = AVCoreAnimationBeginTimeAtZero;
    const double begin = zero + shownFrom().seconds();
    const double end = endTime->seconds();

    if (animationLoop != AnimationEffect::none) {
        const auto loop = makeAnimation(animationLoop, frame);
        // Begins earlier by what was already played: shown from 2 with 0.75 played, the loop
        // starts at 1.25 and is 0.75 seconds into its course when it appears.
        const double loopBegin = zero + (shownFrom().seconds() - playedBefore.get().value_or(0));
        const auto add = [&](CAAnimation& part, const QString& key) {
            part.beginTime = loopBegin;
            part.fillMode = CAMediaTimingFillMode::both;
            layer.add(part, key);
        };
        // The parts alone: the time of their group would end them.
        if (const auto group = as<CAAnimationGroup>(loop)) {
            // Each part needs a key of its own, as adding under a used key replaces what was
            // there.
            int index = 0;
            for (const auto& part : group->animations)
                add(*part, u"exportAnimationLoop%1"_s.arg(index++));
        } else {
            add(*loop, u"exportAnimationLoop"_s);
        }
    }
    if (animationIn != AnimationEffect::none) {
        const auto entrance = makeAnimation(animationIn, frame);
        entrance->duration = animationInDuration;
        entrance->beginTime = begin;
        // Before its time the first state of the entrance already holds, so the layer isn't seen
        // in its final state first.
        entrance->fillMode = CAMediaTimingFillMode::backwards;
        layer.add(*entrance, u"exportAnimationIn"_s);
    }
    // What has no end does not leave.
    if (animationOut != AnimationEffect::none && end > 0) {
        const auto exit = makeAnimation(animationOut, frame);
        exit->duration = animationOutDuration;
        // Ends together with the element: with an end at 5 and one second to leave, it begins at
        // 4. It never begins before the film.
        exit->beginTime = zero + std::max(0.0, end - animationOutDuration);
        exit->fillMode = CAMediaTimingFillMode::forwards;
        layer.add(*exit, u"exportAnimationOut"_s);
    }
}

void BaseAdditionalInfo::addExportOpacityGate(CALayer& layer) const {
    // Put this way round, the test also stops an end that is not a number.
    if (!timeInitialized || !(endTime->seconds() > 0)) return;
    // The very first and the very last moment belong to it.
    constexpr double margin = 0.0001;
    const double start = std::max(0.0, shownFrom().seconds() - margin), end = endTime->seconds() + margin;
    const double whole = end + fiveMinutes;
    CAKeyframeAnimation gate(u"opacity"_s);
    gate.values = {0, 1, 0, 0};
    // Key times are shares of the whole. From 2 to 5, the whole is 305.0001 seconds, and the gate
    // opens at 1.9999 and closes at 5.0001.
    gate.keyTimes = {0, start / whole, end / whole, 1};
    // The opacity has to jump; in between, it would otherwise fade in slowly from the start of the
    // film.
    gate.calculationMode = CAAnimationCalculationMode::discrete;
    gate.beginTime = AVCoreAnimationBeginTimeAtZero;
    gate.duration = whole;
    gate.fillMode = CAMediaTimingFillMode::forwards;
    // Together with the fill mode this keeps the last zero in force when the gate's time is over.
    gate.isRemovedOnCompletion = false;
    layer.add(gate, u"exportOpacityGate"_s);
}

QString BaseAdditionalInfo::description() const {
    const QString sticker = mask ? mask->identifier() : u"nil"_s;
    return QStringList{
        describedLine("Shadow", shadowEnabled, shadowColor, shadowOpacity, shadowOffset, shadowRadius),
        describedLine("Animation", animationIn, animationInDuration, animationOut, animationOutDuration, animationLoop),
        describedLine("Mask", maskIsHidden, maskIsInverted, maskTransform, sticker),
        describedLine("Corners", isRounded, cornerRadius),
        describedLine("Alpha", alpha),
    }
        .join(QLatin1Char('\n'));
}

void BaseAdditionalInfo::fields(Coder& c) {
    c.lenient("alpha", alpha);
    c.lenient("shadowEnabled", shadowEnabled);
    c.lenient("shadowColor", shadowColor, Gradient(UIColor::black()));
    c.lenient("shadowOpacity", shadowOpacity);
    c.lenient("shadowOffset", shadowOffset);
    c.lenient("shadowRadius", shadowRadius);
    // Has to be read before the radius, whose fallback depends on it: a rounded element without a
    // stored radius gets 0.125.
    c.lenient("isRounded", isRounded);
    // Once, the flag was all there was.
    c.lenient("cornerRadius", cornerRadius, isRounded ? 0.125 : 0);
    c.lenientNullable("mask", mask);
    c.lenient("maskTransform", maskTransform);
    c.lenient("maskIsInverted", maskIsInverted);
    c.lenient("maskIsHidden", maskIsHidden);
    c.lenient("timeInitialized", timeInitialized);
    c.lenient("startTime", startTime);
    c.lenient("endTime", endTime);
    c.lenient("playedBefore", playedBefore);
    // The three effects and their durations are stored, but not the flag that follows from them.
    c.lenient("animationIn", animationIn);
    c.lenient("animationInDuration", animationInDuration);
    c.lenient("animationOut", animationOut);
    c.lenient("animationOutDuration", animationOutDuration);
    c.lenient("animationLoop", animationLoop);
}
