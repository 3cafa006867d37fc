#pragma once

#include "platform/ui/UIViewController.h"

// A sheet with what keys and mouse can do.
class KeysViewController final : public UIViewController {
    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

private:
    Ref<class UIScrollView> list;
    double shownWidth = 0;
};

// Above whatever a person sees; closes it when that is what they see.
void presentKeys();
