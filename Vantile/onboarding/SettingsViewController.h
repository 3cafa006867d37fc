#pragma once

#include "platform/ui/UIViewController.h"

// A sheet with everything that is not about making something.
class SettingsViewController final : public UIViewController {
protected:
    void viewDidLoad() override;

private:
    void addFoot();
};
