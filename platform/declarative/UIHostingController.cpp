#include "platform/declarative/UIHostingController.h"

#include "platform/declarative/ViewTree.h"
#include "platform/ui/UIView.h"

class UIHostingController::HostingView final : public UIView {
public:
    void layoutSubviews() override {
        tree.setRoom(bounds(), safeAreaInsets());
        tree.settle();
    }
    void safeAreaInsetsDidChange() override { setNeedsLayout(); }
    CGSize intrinsicContentSize() const override { return const_cast<ViewTree&>(tree).sizeThatFits({}); }
    CGSize sizeThatFits(CGSize size) const override { return const_cast<ViewTree&>(tree).sizeThatFits(size); }

    ViewTree tree{*this};
};

UIHostingController::UIHostingController(const View& rootView)
    : root(rootView) {
    environment.dismiss = SharedAction(weakly(this, [](UIHostingController& self) { self.dismiss(true); }));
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
