#include "Vantile/launch/MainCoordinator.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "PellamFoundation/Setting.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/app/EditorScreen.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/backend/BackendAddresses.h"
#include "Vantile/browser/MainViewController.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/imports/copyPicked.h"
#include "Vantile/imports/unreadableFile.h"
#include "Vantile/launch/OnboardingVariants.h"
#include "Vantile/onboarding/ABConfig.h"
#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/Onboarding3_FirstScreen.h"
#include "Vantile/space/AREditorViewController.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URLSession.h"
#include "platform/foundation/UTType.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr auto showedKey = "tutorialShowed";

// Two editors would write the same files.
bool showOpenEditor(Ref<UIViewController> screen, const Ref<Project>& project) {
    for (; screen; screen = screen->presentedViewController()) {
        const auto editor = as<EditorViewController>(screen);
        if (!editor || editor->project != project) continue;
        if (const auto above = as<EditorViewController>(editor->presentedViewController())) above->closeEditor();
        return true;
    }
    return false;
}

} // namespace

MainCoordinator::MainCoordinator(const Ref<UIWindow>& window)
    : window(window) {}

MainCoordinator::~MainCoordinator() = default;

namespace {

// The one that a person sees, also below a sheet. One that is covered, say by the picture that was made of it, would
// change unseen.
Ref<EditorViewController> openEditor(const UIWindow& window) {
    Ref<EditorViewController> open;
    for (Ref<UIViewController> each = window.rootViewController(); each; each = each->presentedViewController()) {
        if (const auto editor = as<EditorViewController>(each))
            open = editor;
        else if (each->modalPresentationStyle() == UIModalPresentationStyle::fullScreen)
            open = nullptr;
    }
    return open && !open->closing.isUnderWay() ? open : nullptr;
}

Task<> takeMedia(Ref<EditorViewController> wanted, std::vector<QUrl> files, Ref<ProjectFolder> folder) {
    const Ref<EditorModel> page = wanted ? wanted->page() : nullptr;
    // What is typed or drawn from now on is something else, for which the copies wait.
    if (wanted && wanted->isTypingOrDrawing()) wanted->finishTool();
    const std::vector<PickedAsset> assets = co_await copyAllPicked(files);
    if (assets.size() < files.size()) {
        const auto gone = std::ranges::find_if_not(files, FileManager::fileExists);
        const QString why =
            gone == files.end()
                ? u"photos.not_copied"_s
                : unreadableFile(UTType::ofFile(gone->fileName()).conformsTo("public.movie"), gone->fileName())
                      .localizedDescription();
        OrvaneAlert(u"error.title"_s, why).cancelAction("common.ok_button").show();
    }
    if (assets.empty()) co_return;
    if (wanted) co_return wanted->take(assets, page);
    const auto editor = make<EditorViewController>(ProjectManager::shared()->createProject(folder));
    editor->take(assets);
    editor->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    topPresentedViewController()->present(editor, true);
}

} // namespace

void MainCoordinator::start() {
    const QString wanted = setting("VANTILE_ONBOARDING");
    if (wanted == "none" || (wanted.isEmpty() && UserDefaults::standard().bool_(showedKey))) return showMainScreen();
    // What is dropped on the window meanwhile waits.
    UIApplication::shared().openDocuments = weakly(this, [](MainCoordinator& self, const std::vector<QUrl>& files) {
        self.onMainScreen([files] { AppSession::shared()->openDocuments(files); });
    });
    if (beginsWithoutGreeting(wanted)) return showOnboardingVariant(wanted);
    startOnboarding();
}

void MainCoordinator::startOnboarding() {
    Task<>::start([] { return ABConfig::fetchABConfig(URLSession::shared(), BackendAddresses::fromSettings()); });
    const auto greeting = make<Onboarding3_FirstScreen>();
    greeting->isVariantLoader = true;
    greeting->nextButtonHandler = weakly(this, [](MainCoordinator& self) {
        const QString wanted = setting("VANTILE_ONBOARDING");
        self.showOnboardingVariant(wanted.isEmpty() ? ABConfig::onboardingVariant() : wanted);
    });
    window->setRootViewController(make<UINavigationController>(greeting));
}

void MainCoordinator::showOnboardingVariant(const QString& variant) {
    UserDefaults::standard().set(true, showedKey);
    reportEvent("Onboarding", {{"shown", variant}});
    beginOnboarding(variant, weakly(this, [](MainCoordinator& self) { self.showMainScreen(); }));
    window->setRootViewController(makeOnboarding(variant));
}

void MainCoordinator::onMainScreen(std::function<void()> action) {
    if (isOnMainScreen) return action();
    waiting.push_back(std::move(action));
}

void MainCoordinator::showMainScreen() {
    setEditorMaker([](const Ref<Project>& project, const EditorStart& start) -> Ref<UIViewController> {
        if (start.isInRoom) return make<AREditorViewController>(project);
        const auto editor = make<EditorViewController>(project, start.item);
        if (start.showsSubtitles) editor->showSubtitlesAtOnce();
        if (start.isDamageKnown) editor->closing.personKnowsOfFailure();
        return editor;
    });
    const auto main = make<MainViewController>();
    window->setRootViewController(main);
    AppSession::shared()->openMedia = [window = Weak<UIWindow>(window)](const std::vector<QUrl>& files) {
        const auto open = window.lock();
        if (!open) return;
        // For what the person has before them now, and not when the copies are there: whoever leaves waits for them.
        const auto wanted = openEditor(*open);
        const auto take = [wanted, files, folder = AppSession::shared()->openFolder()] {
            return takeMedia(wanted, files, folder);
        };
        wanted ? wanted->closing.await(take) : void(Task<>::start(take));
    };
    AppSession::shared()->openFolder = [weak = Weak<MainViewController>(main)] {
        const auto screen = weak.lock();
        return screen ? screen->openFolder() : nullptr;
    };
    AppSession::shared()->openProject = [weak = Weak<MainViewController>(main)](const Ref<Project>& project) {
        const auto screen = weak.lock();
        if (!screen || !canEdit()) return false;
        // What the person is doing stays below, and comes back when this editor closes.
        if (!showOpenEditor(screen, project)) screen->openProject(project);
        return true;
    };
    isOnMainScreen = true;
    for (const auto& action : std::exchange(waiting, {}))
        action();
}
