#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <vector>

class UIView;
class UIWindow;

// A finger on the screen, the same object from its first contact to the last.
class UITouch final : public Object {
public:
    enum class Phase { began, moved, stationary, ended, cancelled };

    UITouch(int finger, const Ref<UIView>& view, CGPoint location, double time, bool hasShift = false)
        : finger(finger)
        , shift(hasShift)
        , hitView(view)
        , start(location)
        , now(location)
        , time(time) {}

    Phase phase() const { return currentPhase; }
    double timestamp() const { return time; }
    // The view that was under the finger when it came down. It gets the whole touch.
    const Ref<UIView>& view() const { return hitView; }

    // In the points of a view; none stands for the window.
    CGPoint locationIn(const UIView* view) const;
    CGPoint startInWindow() const { return start; }

    // A pointer does some things as a desktop expects them: it selects text where a finger scrolls.
    static constexpr int mouse = -1;
    bool isMouse() const { return finger == mouse; }
    // One of several fingers for which a wheel stands.
    static constexpr int wheel = -8;
    bool isWheel() const { return finger <= wheel; }
    // One of several fingers for which a wheel or the middle button stands. They press nothing.
    bool isOfHand() const { return finger < mouse; }
    // The key was held when the touch began.
    bool hasShift() const { return shift; }

    bool isOver() const { return currentPhase == Phase::ended || currentPhase == Phase::cancelled; }

private:
    friend class TouchDispatcher;
    void update(Phase phase, CGPoint location, double time);

    const int finger;
    const bool shift;
    const Ref<UIView> hitView;
    const CGPoint start;
    CGPoint now;
    double time;
    Phase currentPhase = Phase::began;
    // The view has heard of it, and no recogniser has taken it away.
    bool isWithView = false;
    // The view takes one finger at a time, and had one.
    bool isKeptFromView = false;
};

using UITouches = std::vector<Ref<UITouch>>;

// All fingers at one moment.
class UIEvent {
public:
    UIEvent(UITouches touches, double timestamp)
        : touches(std::move(touches))
        , time(timestamp) {}

    const UITouches& allTouches() const { return touches; }
    double timestamp() const { return time; }

private:
    UITouches touches;
    double time;
};
