#pragma once

#include "platform/ui/UIViewController.h"

// A sheet with what keys and mouse can do.
class KeysViewController final : public UIViewController {
protected:
    void viewDidLoad() override;
};

// Above whatever a person sees; closes it when that is what they see.
void presentKeys();
