#pragma once

#include "platform/declarative/UIHostingController.h"
#include "platform/ui/UIView.h"

// Shows a declarative view that floats over other things.
class TransparentHostingController : public UIHostingController {
public:
    using UIHostingController::UIHostingController;

protected:
    void viewDidLoad() override {
        UIHostingController::viewDidLoad();
        view()->setBackgroundColor(UIColor::clear());
    }
};
