#pragma once

#include "platform/ui/UIViewController.h"

class UIStackView;

// A sheet with everything that is not about making something.
class SettingsViewController final : public UIViewController {
protected:
    void viewDidLoad() override;

private:
    // Two of them, and the way to all.
    void addTutorials(UIStackView& groups);
    void addFoot();
    void allTutorialsButtonPressed();
    void sorvennaPressed();
};
