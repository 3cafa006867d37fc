#pragma once

#include "platform/ui/UIViewController.h"

class UINavigationBar;
class UINavigationController;

// A screen on the light, which shines through its bar, too.
class CollageScreenController : public UIViewController {
public:
    CollageScreenController();
    ~CollageScreenController() override;

    // Full screens, of which this is the first.
    static Ref<UINavigationController> stack(const Ref<CollageScreenController>& root);

    void viewDidLayoutSubviews() override;

protected:
    void viewDidLoad() override;

    const Ref<UINavigationBar> bar;
};
