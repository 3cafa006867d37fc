/*
 * Finds screens of the key window by walking the tree of controllers, and changes the bars around
 * them. topController goes up one step of next() at a time until nothing lies above;
 * topControllerThatStays starts from its result and goes back down. Where there is no window or no
 * tab bar, the functions that need one give null or 0, or change nothing.
 */
#include "OrvaneKit/Controllers.h"

#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UITabBarController.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

// Containers come before presentations. For a stack its visible screen is the final answer, while
// tabs without a selection fall through to what they present. From tabs the way may be: the
// selected stack, its visible screen, a sheet above that, then null.
Ref<UIViewController> next(const Ref<UIViewController>& controller) {
    if (const auto stack = as<UINavigationController>(controller)) return stack->visibleViewController();
    const auto tabs = as<UITabBarController>(controller);
    if (tabs && tabs->selectedViewController()) return tabs->selectedViewController();
    return controller->presentedViewController();
}

// Starts at the parent, so a tab bar controller does not find itself.
UITabBarController* tabsAround(const UIViewController& controller) {
    UIViewController* each = controller.parent();
    while (each && !dynamic_cast<UITabBarController*>(each))
        each = each->parent();
    return static_cast<UITabBarController*>(each);
}

} // namespace

Ref<UIViewController> rootViewController() {
    const auto window = UIWindow::key();
    return window ? window->rootViewController() : nullptr;
}

Ref<UIViewController> topController(const Ref<UIViewController>& from) {
    Ref<UIViewController> top = from ? from : rootViewController();
    while (const auto above = top ? next(top) : nullptr)
        top = above;
    return top;
}

Ref<UIViewController> topControllerThatStays() {
    Ref<UIViewController> top = topController();
    while (top && !top->isAppearing() && top->presentingViewController()) {
        top = Ref(top->presentingViewController());
        // topViewController leaves out what is presented above the stack; visibleViewController
        // could lead straight back to the screen that is closing.
        if (const auto stack = as<UINavigationController>(top)) top = stack->topViewController();
    }
    return top;
}

bool isModal(const UIViewController& controller) {
    if (const auto* stack = controller.navigationController()) {
        const auto& screens = stack->viewControllers();
        const auto found =
            std::find_if(screens.begin(), screens.end(), [&](const auto& each) { return each.get() == &controller; });
        // In a stack of A and B this ends the search for B, even if the stack is presented; A, at
        // index 0, goes on to the check below.
        if (found != screens.begin() && found != screens.end()) return false;
    }
    return controller.presentingViewController();
}

double safeAreaTop() {
    const auto window = UIWindow::key();
    return window ? window->safeAreaInsets().top : 0;
}

double safeAreaBottom() {
    const auto window = UIWindow::key();
    return window ? window->safeAreaInsets().bottom : 0;
}

Ref<UINavigationController> embeddedInNavigationController(const Ref<UIViewController>& controller) {
    return make<UINavigationController>(controller);
}

void hideSeparator(UINavigationController& screens) {
    screens.navigationBar()->setShowsSeparator(false);
}

void restoreSeparator(UINavigationController& screens) {
    screens.navigationBar()->setShowsSeparator(true);
}

void hideTabBar(const UIViewController& controller, double duration) {
    if (auto* tabs = tabsAround(controller)) UIView::animate(duration, [&] { tabs->setTabBarHidden(true); });
}

void showTabBar(const UIViewController& controller, double duration) {
    if (auto* tabs = tabsAround(controller)) UIView::animate(duration, [&] { tabs->setTabBarHidden(false); });
}
