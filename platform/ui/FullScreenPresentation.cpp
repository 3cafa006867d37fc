#include "platform/ui/FullScreenPresentation.h"

#include "platform/ui/UIView.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIViewControllerTransitioning.h"

// One that lets the screen below show through fades, since there is nothing solid that could slide.
void FullScreenPresentation::layOut(const CGRect& room, bool isArrived) {
    UIView& view = *presentedViewController()->view();
    view.setFrame(room.offsetBy(0, isArrived || showsPresenter ? 0 : room.height()));
    if (showsPresenter) view.setAlpha(isArrived ? 1 : 0);
}

Ref<UIViewControllerAnimatedTransitioning> FullScreenPresentation::animator(bool isPresenting) const {
    const Ref<UIViewController> screen = presentedViewController();
    const auto asked = screen->transitioningDelegate.lock();
    if (!asked) return nullptr;
    return isPresenting ? asked->animatorForPresenting(*screen) : asked->animatorForDismissing(*screen);
}
