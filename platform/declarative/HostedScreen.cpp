/*
 * Hosts views in the classic navigation and sheets, and settles how these are left. HostedScreen
 * adapts the environment around it for its bar and contents; SheetScreen asks `mayLeave` before it
 * is dismissed or the program ends. Both report through `gone` that they were left, and takeKey
 * serves the keys for refreshing and going back.
 */
#include "platform/declarative/HostedScreen.h"

#include "platform/declarative/ListRow.h"
#include "platform/declarative/ScrollTarget.h"
#include "platform/declarative/TabView.h"
#include "platform/ui/UIKey.h"

const EnvironmentKey<bool> hasNavigation;

namespace {

Environment withNavigation(Environment around) {
    // What describes the place of the opener, such as its row and its scrolling, does not hold for
    // a whole screen.
    forgetScrolling(around);
    around.set(hasNavigation, true);
    around.remove(rowSurface);
    around.isInRow = around.iconsOnly = false;
    return around;
}

bool goBackWithin(UIViewController& screen) {
    // The innermost visible stack goes back first; those around it have their turn only when it
    // cannot.
    for (const Ref<UIViewController>& part : screen.children()) {
        if (part->isAppearing() && goBackWithin(*part)) return true;
    }
    auto* const stack = dynamic_cast<UINavigationController*>(&screen);
    if (!stack || stack->viewControllers().size() < 2 || !as<HostedScreen>(stack->topViewController())) return false;
    stack->popViewController(true);
    return true;
}

} // namespace

HostedScreen::HostedScreen(const View& root, const Environment& around)
    : UIHostingController(root) {
    learn(around);
}

void HostedScreen::learn(Environment around) {
    // Read before `around` is moved away below.
    const double* const tabs = around[tabsInBar];
    bar.roomForTabs = tabs ? *tabs : 0;
    setEnvironment(withNavigation(std::move(around)));
}

void HostedScreen::show(const View& root, const Environment& around) {
    // Comes before the new root, which is to be built with this environment.
    learn(around);
    setRootView(root);
    if (isAppearing()) bar.apply(false);
}

void HostedScreen::viewWillAppear(bool animated) {
    UIHostingController::viewWillAppear(animated);
    bar.apply(animated);
}

void HostedScreen::removeFromParent() {
    UIHostingController::removeFromParent();
    // Emptied before the call, so that a call leading back here does not run it twice.
    if (gone) std::exchange(gone, nullptr)();
}

SheetScreen::SheetScreen(const Ref<HostedScreen>& root)
    : UINavigationController(root)
    , root(root) {}

void SheetScreen::viewDidDisappear(bool animated) {
    UINavigationController::viewDidDisappear(animated);
    // A sheet also disappears when another screen covers it; it has gone only when nobody presents
    // it any more.
    if (!presentingViewController() && gone) std::exchange(gone, nullptr)();
}

bool SheetScreen::keyPressed(const UIKey& key) {
    return takeKey(*this, key) || UINavigationController::keyPressed(key);
}

bool SheetScreen::presentationControllerShouldDismiss(UIPresentationController&) {
    return !mayLeave || mayLeave(Leaving::sheet);
}

bool SheetScreen::programMayEnd() {
    // The form is asked last, so that it raises no question when the screens within already
    // refuse.
    return UINavigationController::programMayEnd() && (!mayLeave || mayLeave(Leaving::program));
}

bool takeKey(UIViewController& screen, const UIKey& key) {
    if (key.isShortcut(QLatin1Char('r'))) return refreshWithin(*screen.view());
    const bool isWayBack = key.code == UIKey::Code::escape || (key.code == UIKey::Code::left && key.alt);
    // False when there is nothing to go back to, which leaves the key to the caller.
    return isWayBack && goBackWithin(screen);
}

HostedScreen* screenAround(UIViewController* controller) {
    while (controller && !dynamic_cast<HostedScreen*>(controller))
        controller = controller->parent();
    return static_cast<HostedScreen*>(controller);
}
