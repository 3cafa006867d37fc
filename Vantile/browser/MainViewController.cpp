#include "Vantile/browser/MainViewController.h"

#include "PellamComponents/ToastView.h"
#include "PellamFoundation/Setting.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/AppSession.h"
#include "Vantile/app/EditorScreen.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/browser/AssetPickerViewController.h"
#include "Vantile/browser/CleanUpCoordinator.h"
#include "Vantile/browser/ItemsListViewController.h"
#include "Vantile/browser/MainView.h"
#include "Vantile/browser/ProjectsViewController.h"
#include "Vantile/browser/newSubtitlesProject.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/collage/AllCollagesVC.h"
#include "Vantile/cutout/RemoveBackgroundViewController.h"
#include "Vantile/export/saveToPhotoLibrary.h"
#include "Vantile/imports/PhotoPicker.h"
#include "Vantile/onboarding/SettingsViewController.h"
#include "Vantile/rendering/FontImageGenerator.h"
#include "Vantile/stickers/StickerPackViewController.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/templates/MainTabView.h"
#include "Vantile/toolbars/RecolorViewController.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UISheetPresentationController.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

void begin(const char* event) {
    UISelectionFeedbackGenerator().selectionChanged();
    if (event) AnalyticsProvider::reportEvent("Projects", event);
}

void presentFullScreen(const Ref<UIViewController>& screen) {
    const auto top = topPresentedViewController();
    if (!top || !screen) return;
    screen->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    top->present(screen, true);
}

// Whoever keeps to it has said so.
bool isOlderScreen() {
    return setting("VANTILE_MAIN") == u"older" || UserDefaults::standard().object("showNewMainScreen") == Value(false);
}

} // namespace

MainViewController::MainViewController()
    : search(make<ItemsSearch>()) {}

void MainViewController::viewDidLoad() {
    using enum CreateNewEntry;
    const auto entries = canEdit() ? std::vector{newProject, projects,         templates, captions, collage,
                                                 cleanUp,    removeBackground, addFont,   ar}
                                   : std::vector{projects, collage, cleanUp, removeBackground, addFont};
    const Ref<UIViewController> host =
        isOlderScreen() ? Ref<UIViewController>(make<ItemsListViewController>(Weak<MainViewDelegate>(this), entries))
                        : make<UIHostingController>(MainView{Weak<MainViewDelegate>(this), entries, search});
    addChild(host);
    host->view()->setFrame(view()->bounds());
    host->view()->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    view()->insertSubview(host->view(), 0);
    host->didMoveToParent(this);
}

bool MainViewController::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::escape || !search->isOpen) return UIViewController::keyPressed(key);
    search->close();
    return true;
}

void MainViewController::newProject(const Ref<ProjectFolder>& folder) {
    begin("New Project");
    if (canEdit()) presentFullScreen(makeEditor(ProjectManager::shared()->createProject(folder)));
}

void MainViewController::newARProject() {
    begin("New AR");
    presentFullScreen(makeEditor(ProjectManager::shared()->createARProject(), {.isInRoom = true}));
}

void MainViewController::newSubtitlesProject() {
    begin("New Subtitles");
    if (isOlderScreen()) {
        const auto films = make<AssetPickerViewController>();
        const auto stack = make<UINavigationController>(films);
        stack->setNavigationBarHidden(true, false);
        return presentFullScreen(stack);
    }
    const auto top = topPresentedViewController();
    if (!top) return;
    PhotoPicker picker{.filter = PHPickerFilter::videos};
    picker.assetsPicked = [](const std::vector<PickedAsset>& films) {
        const auto top = topPresentedViewController();
        if (top && !films.empty()) ::newSubtitlesProject(top, films.front());
    };
    top->present(make<UIHostingController>(picker), true);
}

void MainViewController::openProjects() {
    begin("Open Projects");
    const auto projects = make<ProjectsViewController>();
    projects->delegate = this;
    shelf = projects;
    presentFullScreen(make<UINavigationController>(projects));
}

Ref<ProjectFolder> MainViewController::openFolder() const {
    const auto projects = shelf.lock();
    return projects && projects->view()->window() ? projects->shownFolder() : nullptr;
}

void MainViewController::openTemplates() {
    begin("Open Templates");
    const auto open = weakly(this, [](MainViewController& self, const Ref<Project>& project) {
        project->isTemplateProject = true;
        const auto screen = self.templates.lock();
        if (screen && screen->view()->window() && topPresentedViewController() == screen)
            return self.openProject(project);
        // Meanwhile the person has gone on to something else.
        const auto note = showToast(project->name, localized("templates.arrived_late"));
        note->setImage(UIImage::system(u"folder"_s));
    });
    const Ref<UIViewController> screen = makeTemplatesController(open);
    templates = screen;
    presentFullScreen(screen);
}

void MainViewController::openCollages() {
    begin("Open Collage");
    presentFullScreen(CollageScreenController::stack(make<AllCollagesVC>()));
}

void MainViewController::openCleanUp() {
    begin("Clean Up");
    make<CleanUpCoordinator>()->start(*this);
}

void MainViewController::openRemoveBackground(const Ref<UIImage>& image) {
    const auto screen = make<RemoveBackgroundViewController>(image);
    screen->saveHandler = [](Ref<UIImage> cutout) {
        return saveToPhotoLibrary(cutout, localized("smallToolbarRemoveBG"));
    };
    presentFullScreen(screen);
}

void MainViewController::openSettings() {
    begin(nullptr);
    const auto top = topPresentedViewController();
    if (!top) return;
    const auto stack = make<UINavigationController>(make<SettingsViewController>());
    stack->setNavigationBarHidden(true, false);
    stack->sheetPresentationController()->setPrefersGrabberVisible(true);
    top->present(stack, true);
}

void MainViewController::importFont() {
    AppSession::shared()->importFont();
}

void MainViewController::openProject(const Ref<Project>& project) {
    begin("Open project");
    project->loadModels();
    presentFullScreen(makeEditor(project));
}

void MainViewController::openItem(const Ref<ItemModel>& item) {
    // A download took so long that the person has gone on to something else.
    if (presentedViewController()) return;
    // The previews that are still being made would hold up the editor.
    FontImageGenerator::shared().cancelAllOperations();
    if (as<StickerPackModel>(item)) return openStickerPack(item);
    const bool isFont = as<FontModel>(item) != nullptr;
    if (!isFont && !as<BackgroundModel>(item)) return;
    begin(isFont ? "New project font" : "New project backdrop");
    if (canEdit()) presentFullScreen(makeEditor(ProjectManager::shared()->createTempProject(), {.item = item}));
}

void MainViewController::openStickerPack(const Ref<ItemModel>& pack) {
    const auto screen = make<StickerPackViewController>(pack);
    screen->recolorHandler = weakly(screen.get(), [pack](StickerPackViewController& self) {
        const auto colors = make<RecolorViewController>(pack);
        colors->colorChanged = weakly(&self, [](StickerPackViewController& self) { self.colorChanged(); });
        self.present(colors, true);
    });
    presentFullScreen(screen);
}

void MainViewController::openBackgroundPack(const Ref<BackgroundPackModel>& pack) {
    const auto screen = make<StickerPackViewController>(pack);
    // The editor takes the place of the pack.
    screen->openEditorHandler = weakly(this, [](MainViewController& self, const Ref<ItemModel>& background) {
        self.dismiss(true, [self = Ref(&self), background] { self->openItem(background); });
    });
    presentFullScreen(screen);
}
