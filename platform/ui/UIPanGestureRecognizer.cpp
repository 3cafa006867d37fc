/*
 * Turns the middle of the touching fingers into a translation, a velocity and the states of a pan.
 * Points are kept in window coordinates and converted to those of a view when somebody asks. A
 * move updates `now`, records a sample and only then sets the state, so the values are fresh when
 * the state changes.
 */
#include "platform/ui/UIPanGestureRecognizer.h"

#include "platform/ui/UIView.h"

#include <algorithm>

namespace {

constexpr double fingerThreshold = 10;
constexpr double velocitySpan = 0.1;

CGPoint inWindow(CGPoint point, const UIView* view) {
    return view ? view->convertTo(nullptr, point) : point;
}

CGPoint fromWindow(CGPoint point, const UIView* view) {
    return view ? view->convertFrom(nullptr, point) : point;
}

} // namespace

CGPoint UIPanGestureRecognizer::translationIn(const UIView* view) const {
    return fromWindow(now, view) - fromWindow(start, view);
}

void UIPanGestureRecognizer::setTranslation(CGPoint translation, const UIView* view) {
    // Moves the start instead of keeping an offset. With `now` at 50 and a translation of 20 the
    // start becomes 30, and later moves count on from 20.
    start = inWindow(fromWindow(now, view) - translation, view);
}

CGPoint UIPanGestureRecognizer::velocityIn(const UIView* view) const {
    if (samples.size() < 2) return {};
    const Sample &first = samples.front(), &last = samples.back();
    if (last.time <= first.time) return {};
    return (fromWindow(last.place, view) - fromWindow(first.place, view)) * (1 / (last.time - first.time));
}

CGPoint UIPanGestureRecognizer::locationIn(const UIView* view) const {
    return fromWindow(now, view);
}

CGPoint UIPanGestureRecognizer::middle() const {
    const int count = std::min(numberOfTouches(), maximumNumberOfTouches);
    CGPoint sum;
    for (int index = 0; index < count; ++index)
        sum = sum + touches()[std::size_t(index)]->locationIn(nullptr);
    return sum * (1 / double(std::max(count, 1)));
}

void UIPanGestureRecognizer::fingersChanged(const UIEvent& event) {
    if (touches().empty()) return;
    const CGPoint next = middle(), jump = next - now;
    // `counted` still holds the number from before the change. Until enough fingers are down the
    // start begins anew at the middle; later it shifts by the jump. With start 10, `now` 30 and a
    // next middle of 50 the start becomes 30, so the translation stays 20.
    start = counted < minimumNumberOfTouches && state() == State::possible ? next : start + jump;
    for (Sample& sample : samples)
        sample.place = sample.place + jump;
    now = next;
    counted = std::min(numberOfTouches(), maximumNumberOfTouches);
    remember(event.timestamp());
}

void UIPanGestureRecognizer::remember(double time) {
    samples.push_back({time, now});
    // The sample just added is never old enough to go, so the queue can't run empty here.
    while (samples.front().time < time - velocitySpan - 1e-6)
        samples.pop_front();
}

void UIPanGestureRecognizer::touchesBegan(const UITouches&, const UIEvent& event) {
    if (state() == State::possible && numberOfTouches() > maximumNumberOfTouches) return setState(State::failed);
    fingersChanged(event);
}

void UIPanGestureRecognizer::touchesMoved(const UITouches&, const UIEvent& event) {
    now = middle();
    remember(event.timestamp());
    if (state() != State::possible) {
        setState(State::changed);
    } else if (numberOfTouches() >= minimumNumberOfTouches &&
               distance(start, now) > (touches().front()->isMouse() ? mouseThreshold : fingerThreshold)) {
        setState(State::began);
    }
}

void UIPanGestureRecognizer::touchesEnded(const UITouches& ended, const UIEvent& event) {
    if (!touches().empty()) {
        fingersChanged(event);
        if (numberOfTouches() >= minimumNumberOfTouches) return;
    } else {
        // Only if all counted fingers rose at once is their middle comparable with `now`.
        if (counted == int(ended.size())) {
            // The last fingers may have moved as they went up.
            CGPoint sum;
            for (const auto& touch : ended)
                sum = sum + touch->locationIn(nullptr);
            now = sum * (1 / double(ended.size()));
        }
        remember(event.timestamp());
    }
    setState(state() == State::possible ? State::failed : State::ended);
}

// Where it ended can still be asked.
void UIPanGestureRecognizer::reset() {
    start = now;
    samples.clear();
    counted = 0;
}
