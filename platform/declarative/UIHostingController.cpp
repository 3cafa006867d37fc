/*
 * Keeps a root view and an environment and hands both to the tree of a HostingView once that is
 * loaded; until then changes are only stored. The environment carries two things of this
 * controller's own, the action that closes it and the shared ScreenRoom, which layout updates and
 * isScreenWide reads. Appearing and disappearing tell the tree whether it is in sight.
 */
#include "platform/declarative/UIHostingController.h"

#include "platform/declarative/HostedScreen.h"
#include "platform/declarative/HostingView.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/columnsFor.h"

#include <algorithm>

using namespace Qt::StringLiterals;

const EnvironmentKey<Ref<ScreenRoom>> screenRoom;

bool isScreenWide() {
    // Null where no hosting controller has set the key; that counts as not wide.
    const Ref<ScreenRoom>* const room = env()[screenRoom];
    return room && (*room)->isWide;
}

UIHostingController::UIHostingController(const View& rootView)
    : root(rootView) {
    // Held weakly, since the controller owns the environment that holds this action.
    environment.dismiss = SharedAction(weakly(this, [](UIHostingController& self) { self.close(); }));
    environment.set(screenRoom, room);
}

UIHostingController::~UIHostingController() = default;

void UIHostingController::setRootView(const View& rootView) {
    root = rootView;
    if (host) host->tree.setRoot(root);
}

void UIHostingController::setEnvironment(const Environment& next) {
    // The new environment may come from another screen, so its dismiss and its room are replaced
    // by those of this controller.
    const SharedAction dismiss = environment.dismiss;
    environment = next;
    environment.dismiss = dismiss;
    environment.set(screenRoom, room);
    if (host) host->tree.setEnvironment(environment);
}

// One step back, or out of what was presented, with all that lies above this screen.
void UIHostingController::close() {
    if (const Ref<UINavigationController> stack(navigationController()); stack) {
        const auto& screens = stack->viewControllers();
        // The stack may hold a controller around this one, so the parents are searched too. With
        // A, B, C on the stack and this one inside B, the stack goes back to A and C leaves as
        // well. The first screen has nothing before it and is dismissed instead.
        const auto own = std::find_if(screens.begin(), screens.end(), [this](const Ref<UIViewController>& each) {
            const UIViewController* part = this;
            while (part && part != each.get())
                part = part->parent();
            return part != nullptr;
        });
        if (own != screens.end() && own != screens.begin()) return stack->popToViewController(*(own - 1), true);
    }
    const Ref<UIViewController> presenter(presentingViewController());
    (presenter ? presenter.get() : this)->dismiss(true);
}

CGSize UIHostingController::sizeThatFits(std::optional<double> width, std::optional<double> height) {
    // Called for its effect: it loads the view, without which host is still null.
    view();
    return host->tree.sizeThatFits({width, height});
}

void UIHostingController::loadView() {
    host = make<HostingView>();
    host->setBackgroundColor(UIColor::named(u"systemBackground"_s));
    host->tree.setEnvironment(environment);
    host->tree.setRoot(root);
    setView(host);
}

void UIHostingController::viewDidAppear(bool animated) {
    UIViewController::viewDidAppear(animated);
    host->tree.setShown(true);
}

void UIHostingController::viewDidLayoutSubviews() {
    UIViewController::viewDidLayoutSubviews();
    // Written only when the answer changes, not at each layout.
    if (const bool isWide = isWideRoom(view()->bounds().width()); isWide != room->isWide) room->isWide = isWide;
}

bool UIHostingController::keyPressed(const UIKey& key) {
    return takeKey(*this, key) || UIViewController::keyPressed(key);
}

void UIHostingController::viewDidDisappear(bool animated) {
    UIViewController::viewDidDisappear(animated);
    host->tree.setShown(false);
}
