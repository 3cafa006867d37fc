#include "platform/layers/CAAnimation.h"

#include "platform/layers/LayerValues.h"

#include <algorithm>
#include <cmath>
#include <limits>

double CAAnimation::activeDuration() const {
    const double runs = repeatCount > 0 ? repeatCount : 1;
    return runDuration() * runs * (autoreverses ? 2 : 1);
}

double CAAnimation::endTime() const {
    if (speed <= 0) return std::numeric_limits<double>::infinity();
    return beginTime + (activeDuration() - timeOffset) / speed;
}

double CAAnimation::nextPicture(double time) const {
    if (preferredFrameRate <= 0 || speed <= 0) return time;
    const double begin = beginTime == AVCoreAnimationBeginTimeAtZero ? 0 : beginTime;
    const double passed = (time - begin) * speed + timeOffset;
    const double next = (std::floor(passed * preferredFrameRate + 1e-6) + 1) / preferredFrameRate;
    return begin + (next - timeOffset) / speed;
}

void CAAnimation::apply(double time, LayerValues& values) const {
    using Fill = CAMediaTimingFillMode;
    const double run = runDuration(), whole = activeDuration();
    const double begin = beginTime == AVCoreAnimationBeginTimeAtZero ? 0 : beginTime;
    const double passed = (time - begin) * speed + timeOffset;
    if (!(passed >= 0) && fillMode != Fill::backwards && fillMode != Fill::both) return;
    if (passed >= whole && fillMode != Fill::forwards && fillMode != Fill::both) return;

    const double picture =
        preferredFrameRate > 0 ? std::floor(passed * preferredFrameRate + 1e-6) / preferredFrameRate : passed;
    const double now = std::min(std::max(0.0, picture), whole);
    // The end of the last run belongs to that run.
    const double number = now < whole ? std::floor(now / run) : std::ceil(whole / run) - 1;
    double within = std::clamp(now - number * run, 0.0, run);
    if (autoreverses && std::fmod(number, 2) == 1) within = run - within;
    applyRun(timingFunction ? (*timingFunction)(within / run) * run : within, values);
}

void CAPropertyAnimation::applyRun(double time, LayerValues& values) const {
    const AnimationValue current = property.read(values);
    const AnimationValue now = value(progress(time), isAdditive ? AnimationValue() : current);
    property.write(values, isAdditive ? current + now : now);
}

double CAPropertyAnimation::progress(double time) const {
    return time / runDuration();
}

Ref<CAAnimation> CABasicAnimation::copy() const {
    return make<CABasicAnimation>(*this);
}

AnimationValue CABasicAnimation::value(double progress, const AnimationValue& current) const {
    const AnimationValue from = !fromValue.isAbsent()                        ? fromValue
                                : !toValue.isAbsent() && !byValue.isAbsent() ? toValue - byValue
                                                                             : current;
    const AnimationValue to = !toValue.isAbsent() ? toValue : !byValue.isAbsent() ? from + byValue : current;
    return interpolated(from, to, progress);
}

Ref<CAAnimation> CASpringAnimation::copy() const {
    return make<CASpringAnimation>(*this);
}

double CASpringAnimation::progress(double time) const {
    const double frequency = std::sqrt(stiffness / mass), decay = damping / (2 * mass);
    const double push = decay - initialVelocity;
    const double swing = frequency * frequency - decay * decay;
    if (swing > 1e-9) {
        const double turn = std::sqrt(swing);
        return 1 - std::exp(-decay * time) * (std::cos(turn * time) + push / turn * std::sin(turn * time));
    }
    if (swing > -1e-9) return 1 - std::exp(-decay * time) * (1 + push * time);
    // Two exponentials in place of cosh and sinh, which overflow long before their product with the decay does.
    const double creep = std::sqrt(-swing);
    return 1 - (std::exp((creep - decay) * time) * (1 + push / creep) +
                std::exp(-(creep + decay) * time) * (1 - push / creep)) /
                   2;
}

Ref<CAAnimation> CAKeyframeAnimation::copy() const {
    return make<CAKeyframeAnimation>(*this);
}

double CAKeyframeAnimation::keyTime(std::size_t index) const {
    if (keyTimes.empty()) return values.size() > 1 ? double(index) / double(values.size() - 1) : 0;
    return keyTimes[index];
}

AnimationValue CAKeyframeAnimation::value(double progress, const AnimationValue& current) const {
    const std::size_t count = keyTimes.empty() ? values.size() : std::min(values.size(), keyTimes.size());
    if (count == 0) return current;
    const bool isDiscrete = calculationMode == CAAnimationCalculationMode::discrete;

    if (showsPictures() && !isDiscrete) {
        std::size_t picture = 0;
        if (keyTimes.empty()) return values[std::min(std::size_t(progress * double(count)), count - 1)];
        while (picture + 1 < count && progress >= keyTimes[picture])
            ++picture;
        return values[picture];
    }

    // The last value whose time has come, times being a running maximum.
    double begin = keyTime(0), end = begin;
    std::size_t index = 0;
    if (progress < begin) return values[0];
    for (std::size_t next = 1; next < count; ++next) {
        end = std::max(begin, keyTime(next));
        if (progress < end) break;
        begin = end;
        index = next;
    }
    if (isDiscrete || index + 1 >= count) return values[index];
    const double part = (progress - begin) / (end - begin);
    return interpolated(values[index], values[index + 1],
                        index < timingFunctions.size() ? timingFunctions[index](part) : part);
}

Ref<CAAnimation> CAAnimationGroup::copy() const {
    const auto result = make<CAAnimationGroup>(*this);
    for (auto& animation : result->animations)
        animation = animation->copy();
    return result;
}

void CAAnimationGroup::applyRun(double time, LayerValues& values) const {
    for (const auto& animation : animations)
        animation->apply(time, values);
}
