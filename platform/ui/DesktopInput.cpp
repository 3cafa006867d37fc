/*
 * Turns mouse buttons, the wheel and keys into touches for the window or into calls on a scroll
 * view. Two things are kept between events: `hand`, a group of simulated fingers, and the target
 * of the wheel, `scrolled` or `moved`. Coarse steps are added to what is still to go, and a
 * display link pays that out, one part for each picture. A countdown that starts again with each
 * step ends the gesture.
 */
#include "platform/ui/DesktopInput.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/ui/MouseNotes.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"
#include "platform/ui/WheelTarget.h"

#include <algorithm>
#include <numbers>

namespace {

using Phase = UITouch::Phase;

constexpr int mouseFinger = UITouch::mouse, firstOfHand = -4, firstOfWheel = UITouch::wheel - 2;
constexpr double pauseAfterWheel = 0.15, pauseAfterHand = 0.25;
// What each picture takes of the way that a wheel still has to go.
constexpr double partOfWay = 0.35;
// What is less is done at once: the fine steps of a touchpad.
constexpr double finestGrowth = 0.005, finestTurn = 0.3;
// Larger steps of an angle would pass over the places where elements snap.
constexpr double largestTurn = 2;
// Beyond these the fingers begin anew.
constexpr double shortestReach = 12, longestReach = 1500;

} // namespace

DesktopInput::DesktopInput(UIWindow& window)
    : window(window) {}

DesktopInput::~DesktopInput() {
    // The callbacks of the links hold a bare `this`, so they have to stop here. Countdowns that
    // are already scheduled share `self` instead and find it null.
    for (const auto& link : {rolling, changing}) {
        if (link) link->invalidate();
    }
    *self = nullptr;
}

// Buttons

void DesktopInput::press(MouseButton button, CGPoint place, bool shift, double time) {
    endWheel(time);
    releaseHand(time);
    if (button == MouseButton::left) {
        isLeftDown = true;
        window.sendTouches({{.finger = mouseFinger, .phase = Phase::began, .location = place, .hasShift = shift}},
                           time);
    } else if (button == MouseButton::middle) {
        takeHand(firstOfHand, place, shift, time);
        isHandHeld = true;
    } else if (!isLeftDown && window.openMenuAt(place)) {
        MouseNotes::shared().did(MouseNotes::Act::menu);
    }
}

void DesktopInput::move(CGPoint place, double time) {
    if (isLeftDown) window.sendTouches({{mouseFinger, Phase::moved, place}}, time);
    if (!isHandHeld || !hand) return;
    hand->place = place;
    moveHand(time);
}

// Clearing the flag first makes a release without its press do nothing. For the middle button it
// is also what lets `releaseHand` act, which refuses while the hand is held.
void DesktopInput::release(MouseButton button, CGPoint place, double time) {
    if (button == MouseButton::left && std::exchange(isLeftDown, false)) {
        window.sendTouches({{mouseFinger, Phase::ended, place}}, time);
    } else if (button == MouseButton::middle && std::exchange(isHandHeld, false)) {
        releaseHand(time);
    }
}

// Several fingers

std::vector<TouchStep> DesktopInput::Hand::steps(Phase phase) const {
    // Two fingers lie opposite each other around `place`: with the first reach of 80 and angle of
    // 0, 80 points to its left and right. The third stays on `place` itself.
    const CGPoint out{reach * std::cos(angle), reach * std::sin(angle)};
    std::vector<TouchStep> result{{firstFinger, phase, place - out, place},
                                  {firstFinger + 1, phase, place + out, place}};
    if (hasThird) result.push_back({firstFinger + 2, phase, place, place});
    return result;
}

void DesktopInput::takeHand(int firstFinger, CGPoint place, bool shift, double time) {
    // A hand with the wanted number of fingers is kept, along with its place, reach and angle, so
    // that notch after notch continues one gesture.
    if (isLeftDown || (hand && hand->hasThird == shift)) return;
    releaseHand(time);
    hand = Hand{.firstFinger = firstFinger, .place = place, .hasThird = shift};
    window.sendTouches(hand->steps(Phase::began), time);
}

void DesktopInput::moveHand(double time) {
    window.sendTouches(hand->steps(Phase::moved), time);
}

void DesktopInput::releaseHand(double time) {
    // The order matters: the link stops first, so that it adds no more steps, then the rest of the
    // way is sent in one go, and then the fingers are lifted.
    if (!hand || isHandHeld) return;
    if (changing) std::exchange(changing, nullptr)->invalidate();
    // Nothing of a notch is lost.
    if (hand->stillToGo.growth != 0 || hand->stillToGo.turn != 0) goOn(hand->stillToGo, time);
    if (!hand) return;
    // The last steps are worked out while the hand still exists, and it is gone before the window
    // hears of them. The raised count makes a pending countdown void.
    const auto last = hand->steps(Phase::ended);
    hand.reset();
    ++handSteps;
    window.sendTouches(last, time);
}

// Logarithms add up where factors multiply: two notches of 1.1 leave 0.0953 + 0.0953 to go, which
// is a factor of 1.21 in the end.
void DesktopInput::pinch(CGPoint place, double factor, bool shift, double time) {
    changeHand(place, {.growth = std::log(factor)}, shift, time);
    if (!shift) MouseNotes::shared().did(MouseNotes::Act::size);
}

void DesktopInput::turn(CGPoint place, double degrees, bool shift, double time) {
    changeHand(place, {.turn = degrees}, shift, time);
    if (!shift) MouseNotes::shared().did(MouseNotes::Act::turn);
}

// Of a turn by 6 degrees the first picture takes 2.1, the next 1.365 of the 3.9 left, and so on.
// After seven of them 0.294 remains, less than `finestTurn`, and the eighth takes it whole. A
// notch that comes meanwhile only adds to the rest.
void DesktopInput::changeHand(CGPoint place, HandWay way, bool shift, double time) {
    endWheel(time);
    takeHand(firstOfWheel, place, shift, time);
    if (!hand) return;
    HandWay& still = hand->stillToGo;
    still = {still.growth + way.growth, still.turn + way.turn};
    waitForEnd(time, pauseAfterHand, &DesktopInput::releaseHand, handSteps);
    if (changing) return;
    const auto next = [this](double now) {
        if (!hand) return;
        const HandWay rest = hand->stillToGo;
        const bool isLast = std::abs(rest.growth) < finestGrowth && std::abs(rest.turn) < finestTurn;
        if (isLast && changing) std::exchange(changing, nullptr)->invalidate();
        goOn(isLast ? rest : HandWay{rest.growth * partOfWay, rest.turn * partOfWay}, now);
    };
    // The link exists before the first step, so that a step small enough to be the last can stop
    // it at once.
    changing = make<CADisplayLink>([next](const CADisplayLink&) { next(Clock::current().mediaTime()); });
    next(time);
}

// Needs a hand. The way is taken off `stillToGo` before touches go out, so that a release during
// them does not send it twice.
void DesktopInput::goOn(HandWay way, double time) {
    HandWay& still = hand->stillToGo;
    still = {still.growth - way.growth, still.turn - way.turn};
    const double reach = hand->reach * std::exp(way.growth);
    if (reach < shortestReach || reach > longestReach) {
        // Unless the middle button holds them, the fingers are lifted and set down again at a
        // reach of 80. `stillToGo` is empty meanwhile, or `releaseHand` would come back here with
        // it; the copy saves it for the new hand.
        const Hand before = *hand;
        hand->stillToGo = {};
        releaseHand(time);
        takeHand(firstOfWheel, before.place, before.hasThird, time);
        hand->stillToGo = before.stillToGo;
    }
    hand->reach *= std::exp(way.growth);
    // A turn by 6 degrees goes in three steps of 2. The tiny subtraction keeps a rounding error
    // from adding a fourth, and the minimum of one lets mere growth send its move.
    const int steps = std::max(int(std::ceil(std::abs(way.turn) / largestTurn - 1e-9)), 1);
    for (int step = 0; step < steps && hand; ++step) {
        hand->angle += way.turn / steps * std::numbers::pi / 180;
        moveHand(time);
    }
}

// The newest countdown on a counter wins: with steps at 1.0 and 1.1 and a pause of 0.15, the one
// due at 1.15 finds the number changed, and the one due at 1.25 calls `end`. `count` is a member,
// so `*self` has to be tested before it is read.
void DesktopInput::waitForEnd(double time, double pause, void (DesktopInput::*end)(double), unsigned& count) {
    const unsigned expected = ++count;
    Clock::current().schedule(time + pause, [self = self, &count, expected, end, due = time + pause] {
        if (*self && count == expected) (*self->*end)(due);
    });
}

void DesktopInput::touch(const std::vector<TouchStep>& steps, double time) {
    window.sendTouches(steps, time);
}

// Wheel

// A wheel that goes up and down also moves a strip that only goes sideways, unless the strip lies in a page that the
// wheel belongs to.
void DesktopInput::findScrollView(CGPoint place, CGPoint way) {
    const bool isUpright = std::abs(way.y) >= std::abs(way.x);
    moved = nullptr;
    std::vector<UIScrollView*> around;
    // Goes outwards from the view under the pointer, so `around` has the inner scroll views first.
    // A `WheelMovable` counts while no scroll view has been met; of several, the outermost is
    // kept.
    for (UIView* view = window.hitTest(place).get(); view; view = view->superview()) {
        if (auto* scrollView = dynamic_cast<UIScrollView*>(view)) around.push_back(scrollView);
        if (around.empty() && dynamic_cast<WheelMovable*>(view)) moved = Weak<UIView>(view);
    }
    if (!moved.isGone()) return;
    const auto take = [&](CGPoint change) {
        const auto found =
            std::find_if(around.begin(), around.end(), [&](const auto* each) { return each->canScrollBy(change); });
        if (found != around.end()) scrolled = Weak<UIScrollView>(*found);
    };
    // Without a page that moves down, a step of (0, 60) is tried as (60, 0), and `roll` turns the
    // later ones likewise.
    const bool hasPage =
        std::any_of(around.begin(), around.end(), [](const auto* each) { return each->canMoveDown(); });
    isTurned = isUpright && !hasPage;
    take(isTurned ? CGPoint{way.y, 0} : isUpright ? CGPoint{0, way.y} : CGPoint{way.x, 0});
    if (!scrolled.isGone() || !isUpright || way.y >= 0) return;
    // Those that can be pulled down at their top hear of it, too.
    const auto pulled = std::find_if(around.begin(), around.end(), [](const auto* each) {
        return each->bounces && each->alwaysBounceVertical && each->isScrollEnabled();
    });
    if (pulled != around.end()) scrolled = Weak<UIScrollView>(*pulled);
}

// What a touchpad can scroll smoothly, it does.
bool DesktopInput::choose(CGPoint place, CGPoint way, bool isCoarse) {
    // Two steps of 40 points make 0.67 and then 1.33 notches: one entry goes on, and 0.33 stays
    // for the next time. A row takes the wheel even before an entry is full, so that nothing
    // scrolls meanwhile.
    constexpr double notch = 60;
    for (UIView* view = window.hitTest(place).get(); view; view = view->superview()) {
        if (!isCoarse && dynamic_cast<UIScrollView*>(view)) return false;
        if (auto* row = dynamic_cast<WheelTarget*>(view)) {
            partOfNotch += (std::abs(way.x) > std::abs(way.y) ? way.x : way.y) / notch;
            const double entries = std::trunc(partOfNotch);
            partOfNotch -= entries;
            if (entries != 0) row->goOn(int(entries));
            return true;
        }
    }
    return false;
}

void DesktopInput::wheel(CGPoint place, CGPoint way, bool isCoarse, double time) {
    if (isLeftDown || hand) return;
    const MainLoop::Turn turn;
    // Once a scroll view is found, it keeps the wheel until `endWheel`, even when the pointer
    // passes over a row of choices.
    if (scrolled.isGone() && choose(place, way, isCoarse)) return;
    if (scrolled.isGone()) findScrollView(place, way);
    if (!isCoarse) return roll(way, time);
    // A notch during the roll lengthens it. Of 60 points the first picture takes about 21, rounded
    // to whole pixels; when less than 2 are left, they go at once.
    stillToRoll = stillToRoll + way;
    if (rolling) return;
    const auto next = [this](double now) {
        const bool isLast = std::hypot(stillToRoll.x, stillToRoll.y) < 2;
        const auto part = [](double way) { return std::round(way * partOfWay * screenScale) / screenScale; };
        const CGPoint step = isLast ? stillToRoll : CGPoint{part(stillToRoll.x), part(stillToRoll.y)};
        stillToRoll = stillToRoll - step;
        if (isLast && rolling) std::exchange(rolling, nullptr)->invalidate();
        roll(step, now);
    };
    rolling = make<CADisplayLink>([next](const CADisplayLink&) { next(Clock::current().mediaTime()); });
    next(time);
}

void DesktopInput::roll(CGPoint way, double time) {
    if (const Ref<UIView> picture = moved.lock()) {
        dynamic_cast<WheelMovable&>(*picture).moveByWheel(way);
        return waitForEnd(time, pauseAfterWheel, &DesktopInput::endWheel, wheelSteps);
    }
    const Ref<UIScrollView> scrollView = scrolled.lock();
    if (!scrollView) return;
    scrollView->scrollByWheel(isTurned ? CGPoint{way.y, 0} : way);
    waitForEnd(time, pauseAfterWheel, &DesktopInput::endWheel, wheelSteps);
}

// The nameless parameter is there to fit `waitForEnd`. The state is cleared before the scroll view
// hears of the end, so whatever it does in reply starts afresh.
void DesktopInput::endWheel(double) {
    const Ref<UIScrollView> scrollView = scrolled.lock();
    scrolled = nullptr;
    moved = nullptr;
    ++wheelSteps;
    stillToRoll = {};
    if (rolling) std::exchange(rolling, nullptr)->invalidate();
    const MainLoop::Turn turn;
    if (scrollView) scrollView->endWheel();
}

// Keys

void DesktopInput::key(const UIKey& key) {
    if (!window.sendKey(key) && !key.control && !key.alt && !key.shift) scrollByKey(key);
}

void DesktopInput::scrollByKey(const UIKey& key) {
    using enum UIKey::Code;
    constexpr double line = 60, farthest = 1e9;
    const MainLoop::Turn turn;
    const Ref<UIViewController> screen = window.foremostScreen();
    if (!screen) return;
    const CGRect room = screen->view()->bounds();
    const double page = room.height() * 0.8;
    const CGPoint way = key.code == left       ? CGPoint{-line, 0}
                        : key.code == right    ? CGPoint{line, 0}
                        : key.code == up       ? CGPoint{0, -line}
                        : key.code == down     ? CGPoint{0, line}
                        : key.code == pageUp   ? CGPoint{0, -page}
                        : key.code == pageDown ? CGPoint{0, page}
                        : key.code == home     ? CGPoint{0, -farthest}
                        : key.code == end      ? CGPoint{0, farthest}
                                               : CGPoint();
    if (way == CGPoint()) return;
    const CGPoint middle = screen->view()->convertTo(nullptr, {room.midX(), room.midY()});
    if (scrolled.isGone()) findScrollView(middle, way);
    const Ref<UIScrollView> scrollView = scrolled.lock();
    // A key pulls nothing down that is at its top already.
    if (!scrollView || !scrollView->canScrollBy(isTurned ? CGPoint{way.y, 0} : way)) {
        // No step follows, so no countdown would let go of it.
        scrolled = nullptr;
    } else if (std::abs(way.y) == farthest) {
        // Home and End go there without the wheel's parts and countdown; `withinContents` cuts the
        // huge way down to the end of the contents.
        scrolled = nullptr;
        const CGPoint now = scrollView->contentOffset();
        scrollView->setContentOffset(
            scrollView->withinContents(isTurned ? CGPoint{way.y, now.y} : CGPoint{now.x, way.y}), true);
    } else {
        wheel(middle, way, true, Clock::current().mediaTime());
    }
}
