#pragma once

#include "platform/declarative/UIHostingController.h"

// Lends its view to a classic one, which places it to the point: no bar and no keyboard shifts the contents.
class NonKeyboardHostingController : public UIHostingController {
public:
    using UIHostingController::UIHostingController;

    void viewWillLayoutSubviews() override {
        UIHostingController::viewWillLayoutSubviews();
        setAdditionalSafeAreaInsets({});
    }
};
