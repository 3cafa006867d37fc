#pragma once

#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UITouch.h"

#include <memory>
#include <optional>
#include <vector>

class UIWindow;

// What one finger does in an event. Places are in the window.
struct TouchStep {
    int finger = 0;
    UITouch::Phase phase = UITouch::Phase::moved;
    CGPoint location;
    // Where to look for the view that gets a new touch, if not under the finger.
    std::optional<CGPoint> aim = {};
    bool hasShift = false;
};

// Brings the touches of a window to recognisers and views. In one event the recognisers look first, from the hit view
// upwards, and settle who goes on; then the views get their touches; then the recognisers act. So a view has heard of a
// movement before a recogniser's action speaks of it.
class TouchDispatcher {
public:
    explicit TouchDispatcher(UIWindow& window)
        : window(window) {}
    ~TouchDispatcher();
    TouchDispatcher(const TouchDispatcher&) = delete;
    TouchDispatcher& operator=(const TouchDispatcher&) = delete;

    void send(const std::vector<TouchStep>& steps, double time);
    // Takes the fingers that are down from everybody, as when a menu opens. They count no more.
    void cancelTouches();
    const UITouches& touches() const { return down; }
    // Whether a finger or a button of the mouse is down.
    bool isHolding() const;

private:
    friend class UIGestureRecognizer;
    using Recognizer = UIGestureRecognizer;
    using State = Recognizer::State;
    using Phase = UITouch::Phase;
    enum class Permission { granted, later, refused };

    void begin(const TouchStep& step, double time);
    void join(UIView& view, const Ref<UITouch>& touch, bool isTapKept);
    void tellRecognizers(const UIEvent& event);
    void tellViews(const UIEvent& event);
    void act();
    void clean();

    void change(Recognizer& recognizer, State next);
    void recognize(Recognizer& recognizer, State next);
    void fail(Recognizer& recognizer);
    Permission permission(const Recognizer& recognizer) const;
    void settleSoon();
    void settle();

    UIWindow& window;
    UITouches down;
    // All that have touches, or wait for more: the deepest first.
    std::vector<Ref<Recognizer>> engaged;
    bool isBusy = false;
    bool isSettlingSoon = false;
    // Tells a late block that the window is gone.
    std::shared_ptr<TouchDispatcher*> self = std::make_shared<TouchDispatcher*>(this);
};
