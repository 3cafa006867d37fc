#pragma once

#include "platform/ui/UIPresentationController.h"

// A screen in the place of another, or over it if that shall show through.
class FullScreenPresentation final : public UIPresentationController {
public:
    FullScreenPresentation(UIViewController& controller, bool showsPresenter)
        : UIPresentationController(controller)
        , showsPresenter(showsPresenter) {}

protected:
    bool hidesPresenter() const override { return !showsPresenter; }
    void layOut(const CGRect& room, bool isArrived) override;
    bool keyPressed(const UIKey&) override { return false; }
    Ref<UIViewControllerAnimatedTransitioning> animator(bool isPresenting) const override;

private:
    const bool showsPresenter;
};
