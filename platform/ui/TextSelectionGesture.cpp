#include "platform/ui/TextSelectionGesture.h"

#include "platform/foundation/Clock.h"

namespace {

constexpr double longestPause = 0.35, rest = 0.5;
constexpr double reachOfMouse = 3, reachOfFinger = 10, reachOfNextTap = 20;

} // namespace

CGPoint TextSelectionGesture::locationIn(const UIView* view) const {
    return view ? view->convertFrom(nullptr, latest) : latest;
}

void TextSelectionGesture::touchesBegan(const UITouches& began, const UIEvent& event) {
    const UITouch& touch = *began.front();
    // What lies on the text has its own touches.
    if (numberOfTouches() > 1 || touch.view().get() != view()) return setState(State::failed);
    isByMouse = touch.isMouse();
    hasShift = touch.hasShift();
    const CGPoint now = touch.locationIn(nullptr);
    const bool isNext = event.timestamp() - lifted < longestPause && distance(now, place) < reachOfNextTap;
    taps = isNext ? taps % 3 + 1 : 1;
    place = latest = now;
    if (taps > 1) return setState(State::began);
    if (isByMouse) return;
    Clock::current().schedule(event.timestamp() + rest, weakly(this, [expected = attempt](TextSelectionGesture& self) {
                                  if (self.attempt != expected || self.state() != State::possible) return;
                                  self.taps = 2;
                                  self.setState(State::began);
                              }));
}

void TextSelectionGesture::touchesMoved(const UITouches& moved, const UIEvent&) {
    latest = moved.front()->locationIn(nullptr);
    if (state() != State::possible) return setState(State::changed);
    if (distance(latest, place) <= (isByMouse ? reachOfMouse : reachOfFinger)) return;
    const auto* text = view();
    setState(isByMouse && (selectsWithoutFocus || text->isFirstResponder()) ? State::began : State::failed);
}

void TextSelectionGesture::touchesEnded(const UITouches& ended, const UIEvent& event) {
    latest = state() == State::possible ? place : ended.front()->locationIn(nullptr);
    lifted = event.timestamp();
    setState(State::ended);
}
