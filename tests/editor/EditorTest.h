#pragma once

#include "Vantile/canvas/EditorView.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/launch/MainCoordinator.h"
#include "Vantile/rendering/TextPictures.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/photos/Pictures.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

// A person who has just started the program, with two photos on the computer.
class EditorTest : public testing::Test {
protected:
    EditorTest() {
        pictures.photo("boat.jpg", {400, 300}, "steelblue");
        pictures.photo("tower.jpg", {300, 600}, "tomato");
        ItemsManager::replaceShared(make<ItemsManager>());
        ElementPictures::install(std::make_shared<TextPictures>());
        restart();
    }
    ~EditorTest() override {
        // A save that came too late would fail in the next test.
        finishSaving();
        screen.wait(0);
        screen.window().setRootViewController(nullptr);
        ProjectManager::replaceShared(nullptr);
        ElementPictures::install(nullptr);
        ItemsManager::replaceShared(nullptr);
    }

    void finishSaving() {
        for (const auto& [id, project] : ProjectManager::shared()->allProjects.get())
            project->finishSaving();
        if (const auto open = editor()) open->project->finishSaving();
    }
    void restart() {
        finishSaving();
        ProjectManager::replaceShared(make<ProjectManager>());
        make<MainCoordinator>(Ref(&screen.window()))->showMainScreen();
        waitFor("the projects", [] { return ProjectManager::shared()->isLoaded.get(); });
        screen.wait(0.5);
    }
    void waitFor(const char* what, const std::function<bool()>& condition) {
        const bool came = screen.until(condition);
        if (!came) screen.save("editor-failed");
        ASSERT_TRUE(came) << what << "\n" << screen.text().toStdString();
    }
    void see(const char* text) {
        waitFor(text, [&] { return screen.shows(text); });
    }

    Ref<EditorViewController> editor() {
        // The newest of the screens that are open.
        Ref<EditorViewController> found;
        for (Ref<UIViewController> each = screen.window().rootViewController(); each;
             each = each->presentedViewController()) {
            if (const auto editor = as<EditorViewController>(each)) found = editor;
        }
        return found;
    }
    // The only one of its kind on the screen.
    template <class Sought>
    Ref<Sought> onScreen() {
        const std::function<Ref<Sought>(const Ref<UIView>&)> find = [&](const Ref<UIView>& view) {
            if (const auto found = as<Sought>(view)) return found;
            for (const auto& each : view->subviews()) {
                if (const auto found = find(each)) return found;
            }
            return Ref<Sought>();
        };
        return find(&screen.window());
    }
    EditorModel& page() { return *editor()->project->currentModel.get(); }
    const std::vector<Ref<EditorPreviewModel>>& elements() { return page().previewModels; }
    // On the screen. The page reaches from 0, 0 to 1, 1.
    CGPoint placeOnPage(double x, double y) {
        const CGRect canvas = page().editorFrame;
        return editor()->baseEditorView->convertTo(nullptr,
                                                   canvas.origin + CGPoint{x * canvas.width(), y * canvas.height()});
    }
    CGPoint placeOf(const EditorPreviewModel& model) {
        const CGRect frame = model.globalFrame();
        return placeOnPage(frame.midX(), frame.midY());
    }

    void newProject() {
        screen.tap("New project");
        screen.wait(0.6);
        ASSERT_TRUE(editor());
    }
    // Out of the photos that a tile leads to.
    void pick(const char* tile, const char* name) {
        screen.tap("Add");
        screen.wait(0.5);
        screen.tap(tile);
        screen.wait(0.5);
        see(name);
        screen.wait(0.5);
        screen.tap(name);
        screen.wait(0.3);
    }
    void addPhoto(const char* tile, const char* name) {
        pick(tile, name);
        // Of small ones several can be chosen.
        if (tile == u"Photo"_s) screen.tap("Add");
        waitFor("the picker closes", [&] { return !editor()->presentedViewController(); });
        screen.wait(0.3);
    }
    // With a film behind its page.
    void newFilm(double seconds) {
        pictures.video("waves.mov", seconds, {180, 320});
        newProject();
        addPhoto("Background", "waves.mov");
        waitFor("the film", [&] { return page().videoAsset.get() != nullptr; });
        see("Play");
        screen.wait(0.5);
    }
    void addText(const char* words) {
        screen.tap("Add");
        screen.wait(0.5);
        screen.save("editor-add");
        screen.tap("Text");
        screen.wait(0.6);
        screen.save("editor-fonts");
        screen.tap("Inter");
        waitFor("the fonts close", [&] { return !editor()->presentedViewController(); });
        screen.type(words);
        screen.wait(0.3);
    }
    // By a tap below the text, which stays selected.
    void endTyping() {
        screen.tap(placeOnPage(0.5, 0.95));
        screen.wait(0.5);
    }
    // Other words in the selected text.
    void writeAnew(const char* words) {
        screen.tap("Type");
        screen.wait(0.5);
        screen.shortcut('a');
        screen.type(words);
        endTyping();
        screen.wait(0.5);
    }
    // By a tap on the page above it.
    void closePanel() {
        screen.tap(placeOnPage(0.5, 0.05));
        screen.wait(0.6);
    }
    // Without choosing a font first. The person goes on by typing.
    void beginText() {
        editor()->addTextItem(as<FontModel>(ItemsManager::shared()->item("Montserrat-ExtraBold")), {});
        screen.wait(0.5);
    }
    void closeEditor() {
        screen.tap("Back");
        waitFor("the editor closes", [&] { return !editor(); });
        screen.wait(0.5);
    }
    // The only one.
    void openProject(const QString& id) {
        screen.tap("Projects");
        see(id.toUtf8());
        screen.wait(1);
        tapProject();
    }
    // Its editor opens, or an alert.
    void tapProject() {
        const auto screens = [&] {
            int count = 0;
            for (Ref<UIViewController> each = screen.window().rootViewController(); each;
                 each = each->presentedViewController())
                ++count;
            return count;
        };
        const int before = screens();
        screen.tap({195, 200});
        waitFor("the project opens", [&] { return screens() > before; });
        screen.wait(1);
    }
    // Another day.
    void reopen() {
        const QString id = editor()->project->id;
        closeEditor();
        restart();
        openProject(id);
        ASSERT_TRUE(editor());
    }

    const Pictures pictures;
    ScreenDriver screen;
};
