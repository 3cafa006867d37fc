#include "platform/declarative/HostedScreen.h"

const EnvironmentKey<bool> hasNavigation;

namespace {

Environment withNavigation(Environment around) {
    around.set(hasNavigation, true);
    around.isInRow = around.iconsOnly = false;
    return around;
}

} // namespace

HostedScreen::HostedScreen(const View& root, const Environment& around)
    : UIHostingController(root) {
    setEnvironment(withNavigation(around));
}

void HostedScreen::show(const View& root, const Environment& around) {
    setEnvironment(withNavigation(around));
    setRootView(root);
}

void HostedScreen::viewWillAppear(bool animated) {
    UIHostingController::viewWillAppear(animated);
    bar.apply(animated);
}

void HostedScreen::removeFromParent() {
    UIHostingController::removeFromParent();
    if (gone) std::exchange(gone, nullptr)();
}

SheetScreen::SheetScreen(const Ref<HostedScreen>& root)
    : UINavigationController(root)
    , root(root) {}

void SheetScreen::viewDidDisappear(bool animated) {
    UINavigationController::viewDidDisappear(animated);
    if (!presentingViewController() && gone) std::exchange(gone, nullptr)();
}

HostedScreen* screenAround(UIViewController* controller) {
    while (controller && !dynamic_cast<HostedScreen*>(controller))
        controller = controller->parent();
    return static_cast<HostedScreen*>(controller);
}
