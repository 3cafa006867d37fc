#include "platform/declarative/UIHostingController.h"

#include "platform/declarative/HostingView.h"
#include "platform/ui/UINavigationController.h"

;

UIHostingController::UIHostingController(const View& rootView)
    : root(rootView) {
    environment.dismiss = SharedAction(weakly(this, [](UIHostingController& self) { self.close(); }));
}

UIHostingController::~UIHostingController() = default;

void UIHostingController::setRootView(const View& rootView) {
    root = rootView;
    if (host) host->tree.setRoot(root);
}

void UIHostingController::setEnvironment(const Environment& next) {
    const SharedAction dismiss = environment.dismiss;
    environment = next;
    environment.dismiss = dismiss;
    if (host) host->tree.setEnvironment(environment);
}

// One step back, or out of what was presented.
void UIHostingController::close() {
    const Ref<UINavigationController> stack(navigationController());
    const bool isPushed = stack && stack->viewControllers().size() > 1 && !presentedViewController();
    if (isPushed) {
        stack->popViewController(true);
    } else {
        dismiss(true);
    }
}

CGSize UIHostingController::sizeThatFits(std::optional<double> width, std::optional<double> height) {
    view();
    return host->tree.sizeThatFits({width, height});
}

void UIHostingController::loadView() {
    host = make<HostingView>();
    host->setBackgroundColor(UIColor::named(QStringLiteral("systemBackground")));
    host->tree.setEnvironment(environment);
    host->tree.setRoot(root);
    setView(host);
}

void UIHostingController::viewDidAppear(bool animated) {
    UIViewController::viewDidAppear(animated);
    host->tree.setShown(true);
}

void UIHostingController::viewDidDisappear(bool animated) {
    UIViewController::viewDidDisappear(animated);
    host->tree.setShown(false);
}
