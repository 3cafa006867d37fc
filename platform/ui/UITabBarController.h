#pragma once

#include "platform/ui/UIViewController.h"

// Screens side by side, of which one shows. How a person chooses it is the app's own matter.
class UITabBarController : public UIViewController {
public:
    const std::vector<Ref<UIViewController>>& viewControllers() const { return children(); }
    // Shows the first one, unless the selected one is among them.
    void setViewControllers(const std::vector<Ref<UIViewController>>& controllers);
    const Ref<UIViewController>& selectedViewController() const { return selected; }
    void setSelectedViewController(const Ref<UIViewController>& controller);

    // At the foot, as high as it is. The screens keep clear of it while it is there.
    const Ref<UIView>& tabBar() const { return bar; }
    void setTabBar(const Ref<UIView>& bar);
    void setTabBarHidden(bool isHidden);

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    void placeBar();

    Ref<UIViewController> selected;
    Ref<UIView> bar;
    bool isBarHidden = false;
};
