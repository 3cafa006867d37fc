#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/ui/UITouch.h"

#include <functional>
#include <vector>

class TouchDispatcher;
class UIGestureRecognizer;
class UIView;

// Answers for recognisers whose object has no own opinion.
class UIGestureRecognizerDelegate {
public:
    virtual bool gestureRecognizerShouldBegin(const UIGestureRecognizer&) { return true; }
    virtual bool shouldReceiveTouch(const UIGestureRecognizer&, const UITouch&) { return true; }
    virtual bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer& /*other*/) {
        return false;
    }
    virtual bool shouldRequireFailureOf(const UIGestureRecognizer&, const UIGestureRecognizer& /*other*/) {
        return false;
    }
    virtual bool shouldBeRequiredToFailBy(const UIGestureRecognizer&, const UIGestureRecognizer& /*other*/) {
        return false;
    }

protected:
    ~UIGestureRecognizerDelegate() = default;
};

// Finds one kind of movement in the touches of its view and of all views below. The first to begin ends the attempts of
// the others, unless a delegate of either side lets both run.
class UIGestureRecognizer : public Object {
public:
    enum class State { possible, began, changed, ended, cancelled, failed };

    UIGestureRecognizer() = default;
    // make<UITapGestureRecognizer>(this, &Self::tapped), where the function takes the recogniser or nothing.
    template <class Target, class Action>
    UIGestureRecognizer(Target* target, Action action) {
        addTarget(target, action);
    }

    // Called once for each event in which the recogniser began, changed, ended or was cancelled, after the touch
    // functions of the view. Does nothing once the target is gone.
    template <class Target, class Class, class Recognizer>
    void addTarget(Target* target, void (Class::*action)(Recognizer&)) {
        addAction([weak = Weak<Target>(target), action](UIGestureRecognizer& recognizer) {
            if (const auto living = weak.lock()) (living.get()->*action)(static_cast<Recognizer&>(recognizer));
        });
    }
    template <class Target, class Class>
    void addTarget(Target* target, void (Class::*action)()) {
        addAction([weak = Weak<Target>(target), action](UIGestureRecognizer&) {
            if (const auto living = weak.lock()) (living.get()->*action)();
        });
    }
    void addAction(std::function<void(UIGestureRecognizer&)> action) { actions.push_back(std::move(action)); }

    Weak<UIGestureRecognizerDelegate> delegate;
    // Takes its touches from the view when it recognises something.
    bool cancelsTouchesInView = true;

    UIView* view() const { return owner; }
    State state() const { return currentState; }

    bool isEnabled() const { return enabled; }
    // Off in the middle of a gesture cancels it: one last action, without any movement. The fingers that are down then
    // count no more.
    void setEnabled(bool isEnabled);

    // Waits for the other one, if that has the same touches, and begins in the event in which it fails.
    void requireToFail(const Ref<UIGestureRecognizer>& other) { awaited.push_back(other); }

    // The middle of the fingers in the points of a view; none stands for the window.
    virtual CGPoint locationIn(const UIView* view) const;
    int numberOfTouches() const { return int(touches().size()); }
    CGPoint locationOfTouch(int index, const UIView* view) const;
    // True between the taps of a double tap.
    virtual bool isWaitingForTouches() const { return false; }

protected:
    // Subclasses watch the touches and set the state. Touches are those of this recogniser that have changed.
    virtual void touchesBegan(const UITouches&, const UIEvent&) {}
    virtual void touchesMoved(const UITouches&, const UIEvent&) {}
    virtual void touchesEnded(const UITouches&, const UIEvent&) {}
    virtual void touchesCancelled(const UITouches&, const UIEvent&);
    // Forgets everything about the last gesture.
    virtual void reset() {}
    void setState(State state);

    // The fingers that are down.
    const UITouches& touches() const { return tracked; }
    // Whether success of this one ends the attempts of the other.
    virtual bool canPrevent(const UIGestureRecognizer&) const { return true; }

private:
    friend class TouchDispatcher;
    friend class UIView;
    void cancel();

    UIView* owner = nullptr;
    // While it has touches.
    TouchDispatcher* dispatcher = nullptr;
    std::vector<std::function<void(UIGestureRecognizer&)>> actions;
    std::vector<Weak<UIGestureRecognizer>> awaited;
    UITouches tracked;
    // All since the last reset, to tell who competes.
    UITouches known;
    State currentState = State::possible;
    // What it would be, had not others to fail first.
    State heldBack = State::possible;
    bool enabled = true;
    bool hasNews = false;
    // Has begun since the views last heard of their touches.
    bool isFresh = false;
};
