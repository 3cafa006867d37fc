/*
 * Counts taps from touch events and ends once enough have followed one another. Each touch that
 * begins or moves is checked for finger count or distance, and the last finger to lift completes a
 * tap. Until the count is full, a scheduled time-out fails the gesture, unless `attempt` has moved
 * on since.
 */
#include "platform/ui/UITapGestureRecognizer.h"

#include "platform/foundation/Clock.h"
#include "platform/ui/UIView.h"

namespace {

constexpr double reach = 10;
constexpr double longestPause = 0.35;

} // namespace

CGPoint UITapGestureRecognizer::locationIn(const UIView* view) const {
    return view ? view->convertFrom(nullptr, place) : place;
}

void UITapGestureRecognizer::touchesBegan(const UITouches&, const UIEvent&) {
    // The base version gives the live position; the override here would return the stored `place`.
    const CGPoint now = UIGestureRecognizer::locationIn(nullptr);
    fingers = std::max(fingers, numberOfTouches());
    constexpr double reachOfNext = 45;
    if (fingers > numberOfTouchesRequired || (taps > 0 && distance(place, now) > reachOfNext))
        return setState(State::failed);
    place = now;
    ++attempt;
}

void UITapGestureRecognizer::touchesMoved(const UITouches& moved, const UIEvent&) {
    for (const auto& touch : moved) {
        if (distance(touch->startInWindow(), touch->locationIn(nullptr)) > reach) return setState(State::failed);
    }
}

void UITapGestureRecognizer::touchesEnded(const UITouches&, const UIEvent& event) {
    // With several fingers, only the last one up counts: two fingers make one tap, not two.
    if (!touches().empty()) return;
    if (fingers < numberOfTouchesRequired) return setState(State::failed);
    fingers = 0;
    if (++taps >= numberOfTapsRequired) return setState(State::ended);
    Clock::current().schedule(event.timestamp() + longestPause,
                              weakly(this, [expected = attempt](UITapGestureRecognizer& self) {
                                  if (self.attempt == expected) self.setState(State::failed);
                              }));
}

void UITapGestureRecognizer::reset() {
    taps = fingers = 0;
    // Makes a time-out that is still pending stale.
    ++attempt;
}

bool UITapGestureRecognizer::canPrevent(const UIGestureRecognizer& other) const {
    const auto* tap = dynamic_cast<const UITapGestureRecognizer*>(&other);
    return !tap || tap->numberOfTapsRequired <= numberOfTapsRequired;
}
