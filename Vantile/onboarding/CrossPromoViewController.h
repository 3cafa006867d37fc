#pragma once

#include "platform/ui/UIViewController.h"

// Tells about our other app. It is only offered where the settings know the address of its page.
class CrossPromoViewController final : public UIViewController {
public:
    static bool hasAddress();

protected:
    void viewDidLoad() override;
};
