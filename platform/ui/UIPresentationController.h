#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <functional>
#include <vector>

class ScreenChange;
class UIPresentationController;
class UIResponder;
class UIView;
class UIViewController;
class UIViewControllerAnimatedTransitioning;
class UIWindow;
struct UIKey;

class UIAdaptivePresentationControllerDelegate {
public:
    // Before a person closes the screen by a swipe, a tap outside or Esc.
    virtual bool presentationControllerShouldDismiss(UIPresentationController&) { return true; }
    // Only after a person has closed it so.
    virtual void presentationControllerDidDismiss(UIPresentationController&) {}

protected:
    ~UIAdaptivePresentationControllerDelegate() = default;
};

// Holds a presented screen: brings it, places it and takes it away. Each kind of presentation derives from it.
class UIPresentationController : public Object {
public:
    explicit UIPresentationController(UIViewController& controller);
    ~UIPresentationController() override;

    Weak<UIAdaptivePresentationControllerDelegate> delegate;

    Ref<UIViewController> presentedViewController() const { return controller.lock(); }
    // Covers the window while the screen is presented.
    const Ref<UIView>& containerView() const { return container; }
    // Whether what lies below is out of reach.
    virtual bool isModal() const { return true; }

    // Closes as a person does, if that is allowed.
    void dismissByUser();
    // Runs once, when the screen has left the chain in whatever way.
    void whenClosed(std::function<void()> completion) { completions.push_back(std::move(completion)); }

protected:
    // Above everything that has been presented, after what is changing right now.
    void present(UIWindow& window, UIViewController& from, bool animated, std::function<void()> completion);
    void dismiss(bool animated, std::function<void()> completion);

    virtual bool hidesPresenter() const { return false; }
    // Puts the view into the container, perhaps in a frame of its own. Nothing is laid out before.
    virtual void install(const Ref<UIView>& view);
    // Places what `install` has put there; `isArrived` is false before the way in and after the way out. Runs at every
    // layout of the container, and within the animation of both ways.
    virtual void layOut(const CGRect& room, bool isArrived) = 0;
    // What takes a touch beside the screen, if it stays in use.
    virtual Ref<UIView> viewBehind(CGPoint) const { return nullptr; }
    // A tap beside the screen.
    virtual void tappedOutside() { dismissByUser(); }
    virtual bool keyPressed(const UIKey& key);
    virtual Ref<UIViewControllerAnimatedTransitioning> animator(bool /*isPresenting*/) const { return nullptr; }

    bool isLeaving() const { return state == State::leaving; }
    // Black behind the screen, 0…1.
    void setDimming(double strength);
    void layOutNow();

private:
    friend class UIViewController;
    class Container;
    enum class State { idle, arriving, shown, leaving };
    using Completion = std::function<void()>;

    void arrive(UIWindow& window, const Ref<UIViewController>& presenter, bool animated, const Completion& completion);
    void leave(bool animated);
    void move(bool isIn, bool animated, const Completion& completion);
    void coverScreensBelow();
    void uncoverScreensBelow();
    void remove();

    const Weak<UIViewController> controller;
    Ref<UIView> container;
    State state = State::idle;
    bool isInstalled = false;
    bool isArrived = false;
    // What the full screen makes invisible.
    std::vector<Ref<UIView>> covered;
    std::vector<Completion> completions;
    bool isByUser = false;
    // On the screens below.
    Weak<UIView> keysBelow;
};
