/*
 * Puts the list of projects on a test screen and lets a test act on it by the words a person would
 * see. A test fills the shared ProjectManager through addProject, calls openBrowser, then taps and
 * types, with settle where work goes on elsewhere. The managers and the editor maker belong to the
 * whole process, so they are set when a test begins and put back when it ends.
 */
#include "tests/browser/Browser.h"

#include "Vantile/app/EditorScreen.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/FileManager.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UINavigationController.h"
#include "tests/browser/MainScreen.h"
#include "tests/support/WaitFor.h"

#include <QImage>

BrowserTest::BrowserTest() {
    setEditorMaker([](const Ref<Project>& project, const EditorStart&) {
        const auto editor = make<UIViewController>();
        const auto name = make<UILabel>();
        name->setText("Editing " + project->name);
        name->pin(Anchor::centerX);
        name->pin(Anchor::centerY);
        editor->view()->setBackgroundColor(UIColor(0.2, 0.3, 0.4));
        editor->view()->addSubview(name);
        return editor;
    });
    ProjectManager::replaceShared(nullptr);
    ItemsManager::replaceShared(nullptr);
}

BrowserTest::~BrowserTest() {
    // The list leaves the window first, so it is no longer on the screen when the managers go.
    screen.window().setRootViewController(nullptr);
    setEditorMaker(nullptr);
    ProjectManager::replaceShared(nullptr);
    ItemsManager::replaceShared(nullptr);
}

const Ref<ProjectFolder>& BrowserTest::root() {
    return ProjectManager::shared()->rootFolder();
}

Ref<Project> BrowserTest::addProject(const QString& name, CanvasType shape, const Ref<ProjectFolder>& folder) {
    const auto project = ProjectManager::shared()->createProject(folder);
    project->name = name;
    project->model(0)->setCanvasType(shape, {});
    // The width follows from the ratio: 0.5625 gives 168.75, cut to 168. The result of fixedRatio
    // is used unchecked, so the shape must have one.
    QImage picture(int(300 * *fixedRatio(shape)), 300, QImage::Format_RGB32);
    picture.fill(Qt::darkCyan);
    setPicture(*project, picture);
    waitFor(project->save());
    return project;
}

void BrowserTest::setPicture(const Project& project, const QImage& picture) {
    if (!picture.save(appendingPathComponent(project.url(), "thumbnail.png").toLocalFile(), "PNG"))
        throw std::runtime_error("No picture");
}

void BrowserTest::openBrowser() {
    shelf = make<UINavigationController>(make<ProjectsViewController>());
    screen.window().setRootViewController(shelf);
    settle();
}

void BrowserTest::settle() {
    const auto isDone = [this] {
        waitFor(onPool([] {}));
        screen.wait(0.03);
        return ProjectManager::shared()->isLoaded && !awaitsPictures(screen.window());
    };
    int quietTurns = 0;
    // Work can begin more work, so one quiet turn is not enough. It takes 16 in a row, and a busy
    // one sets the count back to 0.
    if (!runUntil([&] { return (quietTurns = isDone() ? quietTurns + 1 : 0) > 15; }))
        throw std::runtime_error("The screen never comes to rest");
    screen.wait(0.6);
}

bool BrowserTest::comes(const QString& text) {
    return screen.until([&] { return screen.shows(text); });
}

QStringList BrowserTest::names() {
    QStringList names;
    // Going by the lines of the screen keeps their order. Only a whole line counts, so "Wind copy"
    // is not taken for "Wind".
    for (const QString& line : screen.text().split('\n')) {
        for (const auto& [id, project] : ProjectManager::shared()->allProjects.get()) {
            if (project->name == line) names.append(line);
        }
    }
    return names;
}

void BrowserTest::chooseInMenu(const QString& entry) {
    screen.wait(0.3);
    screen.tap(entry);
    settle();
}
