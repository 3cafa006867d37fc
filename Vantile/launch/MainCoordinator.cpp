#include "Vantile/launch/MainCoordinator.h"

#include "Vantile/app/AppSession.h"
#include "Vantile/app/EditorScreen.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/browser/MainViewController.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/store/Project.h"
#include "platform/ui/UIWindow.h"

MainCoordinator::MainCoordinator(const Ref<UIWindow>& window)
    : window(window) {}

MainCoordinator::~MainCoordinator() = default;

void MainCoordinator::showMainScreen() {
    setEditorMaker([](const Ref<Project>& project, const Ref<ItemModel>& initialItem) {
        return make<EditorViewController>(project, initialItem);
    });
    const auto main = make<MainViewController>();
    window->setRootViewController(main);
    AppSession::shared()->openProject = [weak = Weak<MainViewController>(main)](const Ref<Project>& project) {
        const auto screen = weak.lock();
        // Nobody is taken away from what they are doing.
        if (!screen || !canEdit() || topPresentedViewController() != screen) return false;
        screen->openProject(project);
        return true;
    };
}
