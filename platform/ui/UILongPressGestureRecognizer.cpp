/*
 * Waits for enough fingers, after the required taps, to stay in place for the set time, then
 * reports movement and the lift. `attempt` rises with each full contact and each reset, so a
 * scheduled call that carries an older number does nothing. A tap counts once all fingers are up.
 */
#include "platform/ui/UILongPressGestureRecognizer.h"

#include "platform/foundation/Clock.h"

void UILongPressGestureRecognizer::reset() {
    taps = 0;
    ++attempt;
}

void UILongPressGestureRecognizer::touchesBegan(const UITouches&, const UIEvent& event) {
    if (state() != State::possible) return;
    if (numberOfTouches() > numberOfTouchesRequired) return setState(State::failed);
    if (numberOfTouches() < numberOfTouchesRequired) return;
    ++attempt;
    if (taps < numberOfTapsRequired) return;
    if (minimumPressDuration <= 0) return setState(State::began);
    Clock::current().schedule(event.timestamp() + minimumPressDuration,
                              weakly(this, [expected = attempt](UILongPressGestureRecognizer& self) {
                                  if (self.attempt == expected && self.state() == State::possible &&
                                      self.numberOfTouches() == self.numberOfTouchesRequired)
                                      self.setState(State::began);
                              }));
}

void UILongPressGestureRecognizer::touchesMoved(const UITouches& moved, const UIEvent&) {
    if (state() != State::possible) return setState(State::changed);
    for (const auto& touch : moved) {
        // Measured from where the finger came down, not along its path. Once the press has begun,
        // no distance ends it.
        if (distance(touch->startInWindow(), touch->locationIn(nullptr)) > allowableMovement)
            return setState(State::failed);
    }
}

void UILongPressGestureRecognizer::touchesEnded(const UITouches&, const UIEvent& event) {
    if (state() == State::possible && taps < numberOfTapsRequired) {
        if (!touches().empty()) return;
        ++taps;
        constexpr double longestPause = 0.35;
        // With one tap required, a lift at 1.0 s sets the failure for 1.35 s. A contact at 1.2 s
        // raises `attempt`, which disarms it, and with the default duration the press begins at
        // 1.7 s.
        Clock::current().schedule(event.timestamp() + longestPause,
                                  weakly(this, [expected = attempt](UILongPressGestureRecognizer& self) {
                                      if (self.attempt == expected) self.setState(State::failed);
                                  }));
    } else if (state() == State::possible) {
        setState(State::failed);
    } else if (touches().empty()) {
        setState(State::ended);
    }
}
