#pragma once

#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UINavigationController.h"

// A stack of screens that leads back by a drag across them, from wherever it begins.
class SwipeBackNavigation final : public UINavigationController, public UIGestureRecognizerDelegate {
public:
    using UINavigationController::UINavigationController;

    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;

protected:
    Movement movement(bool followsDrag) const override;
    void willShow(UIViewController& controller) override;
    bool goesBack(double part, double velocity) const override;
};
