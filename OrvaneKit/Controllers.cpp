#include "OrvaneKit/Controllers.h"

#include "platform/ui/UINavigationController.h"
#include "platform/ui/UITabBarController.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

Ref<UIViewController> next(const Ref<UIViewController>& controller) {
    if (const auto stack = as<UINavigationController>(controller)) return stack->visibleViewController();
    const auto tabs = as<UITabBarController>(controller);
    if (tabs && tabs->selectedViewController()) return tabs->selectedViewController();
    return controller->presentedViewController();
}

} // namespace

Ref<UIViewController> topController(const Ref<UIViewController>& from) {
    const auto window = UIWindow::key();
    Ref<UIViewController> top = from || !window ? from : window->rootViewController();
    while (const auto above = top ? next(top) : nullptr)
        top = above;
    return top;
}

bool isModal(const UIViewController& controller) {
    if (const auto* stack = controller.navigationController()) {
        const auto& screens = stack->viewControllers();
        const auto found =
            std::find_if(screens.begin(), screens.end(), [&](const auto& each) { return each.get() == &controller; });
        if (found != screens.begin() && found != screens.end()) return false;
    }
    return controller.presentingViewController();
}
