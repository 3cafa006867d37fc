#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class UIView;
class UIViewController;

// What takes part in the change from one full screen to another.
class UIViewControllerContextTransitioning final : public Object {
public:
    UIViewControllerContextTransitioning(const Ref<UIView>& container, const Ref<UIView>& from, const Ref<UIView>& to,
                                         std::function<void()> completion)
        : container(container)
        , from(from)
        , to(to)
        , completion(std::move(completion)) {}

    const Ref<UIView>& containerView() const { return container; }
    // Stands where it shall be at the end.
    const Ref<UIView>& toView() const { return to; }
    const Ref<UIView>& fromView() const { return from; }
    // Whoever animates calls it in the end.
    void completeTransition() {
        if (const auto complete = std::exchange(completion, nullptr)) complete();
    }

private:
    const Ref<UIView> container, from, to;
    std::function<void()> completion;
};

class UIViewControllerAnimatedTransitioning {
public:
    virtual void animateTransition(const Ref<UIViewControllerContextTransitioning>& context) = 0;

protected:
    ~UIViewControllerAnimatedTransitioning() = default;
};

// Without an animator the screen moves as others do.
class UIViewControllerTransitioningDelegate {
public:
    virtual Ref<UIViewControllerAnimatedTransitioning> animatorForPresenting(UIViewController& /*presented*/) {
        return nullptr;
    }
    virtual Ref<UIViewControllerAnimatedTransitioning> animatorForDismissing(UIViewController& /*dismissed*/) {
        return nullptr;
    }

protected:
    ~UIViewControllerTransitioningDelegate() = default;
};
