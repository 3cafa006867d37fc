/*
 * Follows a person through the list of projects: folders, choosing several, importing, sorting,
 * opening, and what they are told when something fails. The tests prepare projects through the
 * fixture, act by the words on the screen, and check the screen, the ProjectManager or the files.
 * Replacing the shared ProjectManager plays a restart: the home on disk stays and what was only in
 * memory is gone, so whatever a test wants to find again has to be saved before.
 */
#include "Vantile/app/AppSession.h"
#include "Vantile/app/WindowLookups.h"
#include "Vantile/browser/ProjectThumbnails.h"
#include "Vantile/browser/ProjectsSortOrder.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/templates/TemplatesNetwork.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UINavigationController.h"
#include "tests/browser/Browser.h"
#include "tests/support/FullDisk.h"
#include "tests/support/SourceTree.h"
#include "tests/support/TestServer.h"
#include "tests/support/WaitFor.h"

namespace {

QUrl inTemporary(const QString& name) {
    return appendingPathComponent(FileManager::temporaryDirectory(), name);
}

// The text is added to the first page in memory only, so callers save the project if it has to
// outlast a restart. The font is given by its id alone and need not exist, which is how the tests
// make a project with a missing font.
void addText(Project& project, const QString& fontID) {
    const auto font = make<Font>();
    font->fontID = fontID;
    const auto settings = make<ItemAdditionalInfo>();
    settings->currentText = "Hello";
    project.model(0)->addModel(make<EditorPreviewModel>(font, settings, CATransform3D(), CGRect(0.2, 0.2, 0.5, 0.25)));
}

// Looks only at the folders in the root. It throws instead of returning null, so callers can use
// the result directly.
Ref<ProjectFolder> folderNamed(const QString& name) {
    for (const auto& folder : ProjectManager::shared()->rootFolder()->folders.get()) {
        if (folder->name == name) return folder;
    }
    throw std::runtime_error("No such folder");
}

} // namespace

TEST_F(BrowserTest, aNewcomerPutsProjectsInOrderAndFindsThemAgain) {
    // Files dropped on the window reach the import through this handler.
    UIApplication::shared().openDocuments = [](const auto& files) { AppSession::shared()->openDocuments(files); };
    const auto made = addProject("Wind");
    const QUrl file = inTemporary("wind.pellamproj");
    waitFor(made->exportArchive(file));
    // The project is deleted once it has been exported, so the list is empty and "Wind" can only
    // come back from the archive.
    ProjectManager::shared()->deleteProject(made->url());

    openBrowser();
    EXPECT_TRUE(screen.shows("No projects here yet"));
    screen.dropFiles({file.toLocalFile()});
    EXPECT_TRUE(comes("All projects are here"));
    settle();
    EXPECT_EQ(names(), QStringList{"Wind"});
    screen.wait(4);

    screen.tap("New folder");
    screen.wait(0.4);
    screen.type("Summer");
    screen.press(UIKey::Code::enter);
    settle();
    screen.tap("New folder");
    screen.wait(0.4);
    // Spaces around a name do not make it another one, so this counts as a second "Summer" and is
    // refused.
    screen.type(" Summer ");
    screen.press(UIKey::Code::enter);
    settle();
    EXPECT_TRUE(screen.shows("Folder not created"));
    screen.tap("OK");
    settle();
    EXPECT_EQ(root()->folders->size(), 1u);
    root()->addFolder("Autumn");
    settle();
    screen.openMenu("Autumn");
    chooseInMenu("Rename");
    screen.wait(0.4);
    screen.type("Summer");
    screen.tap("OK");
    settle();
    EXPECT_TRUE(screen.shows("Folder not renamed"));
    screen.tap("OK");
    settle();
    // "Autumn" was added after "Summer", so it is the last one.
    ProjectManager::shared()->deleteFolder(root()->folders->back());
    settle();

    screen.openMenu("Wind");
    chooseInMenu("Duplicate");
    // The copy may appear later than the menu closes, so this waits for both names instead of
    // relying on settle alone.
    runUntil([this] { return names().size() == 2; });
    EXPECT_EQ(names(), (QStringList{"Wind", "Wind copy"}));
    screen.openMenu("Wind");
    chooseInMenu("Rename");
    screen.wait(0.4);
    screen.type("Nothing");
    screen.tap("Cancel");
    settle();
    // Finding "Wind" again shows that the cancelled name was not taken.
    screen.openMenu("Wind");
    chooseInMenu("Rename");
    screen.wait(0.4);
    // The typed text replaces the old name that stands in the field, as the result is "Sea" and
    // not both together.
    screen.type("Sea");
    screen.tap("OK");
    settle();
    EXPECT_EQ(names().size(), 2);
    EXPECT_TRUE(names().contains("Sea"));

    screen.openMenu("Sea");
    chooseInMenu("Move to folder");
    // The folders come as a second menu, so choosing one takes another chooseInMenu.
    chooseInMenu("Summer");
    // The root lists only its own projects. The one in the folder shows up merely in the count.
    EXPECT_EQ(names(), QStringList{"Wind copy"});
    EXPECT_TRUE(screen.shows("1 project"));
    screen.openMenu("Wind copy");
    chooseInMenu("Delete");
    EXPECT_TRUE(screen.shows("Delete “Wind copy”?"));
    screen.tap("OK");
    settle();
    EXPECT_EQ(names(), QStringList());

    // From here on everything is read from disk: the new name, the folder and what lies in it.
    ProjectManager::replaceShared(nullptr);
    openBrowser();
    EXPECT_TRUE(screen.shows("1 project"));
    screen.tap("Summer");
    settle();
    EXPECT_EQ(names(), QStringList{"Sea"});
    EXPECT_FALSE(screen.shows("New folder")) << "folders are one deep";
    screen.tap("Back");
    settle();
    screen.openMenu("Summer");
    chooseInMenu("Delete");
    screen.tap("OK");
    settle();
    EXPECT_EQ(names(), QStringList{"Sea"}) << "its projects stay";
}

TEST_F(BrowserTest, severalAreMovedAndDeletedTogether) {
    for (const char* name : {"One", "Two", "Three", "Four"})
        addProject(name);
    // The temporary project lies beside the four others to show that choosing all leaves it out.
    // The question below speaks of 2 projects and not 3, and it is still there at the end.
    const auto scratch = ProjectManager::shared()->createTempProject();
    setPicture(*scratch, QImage(30, 40, QImage::Format_RGB32));
    openBrowser();

    screen.tap("ellipsis.circle");
    chooseInMenu("Select");
    EXPECT_TRUE(screen.shows("Move"));
    // There is no folder yet, so moving asks for the name of a new one first. No project has been
    // chosen at this point, so the new folder stays empty.
    screen.tap("Move");
    settle();
    EXPECT_TRUE(screen.shows("Give it a name.")) << "without a folder there is nowhere to go";
    screen.type("Summer");
    screen.press(UIKey::Code::enter);
    settle();

    screen.tap("One");
    screen.tap("Two");
    // The second tap takes the choice back. "One" and "Three" are moved, while "Two" and "Four"
    // stay in the root for the steps below.
    screen.tap("Two");
    screen.tap("Three");
    screen.tap("Move");
    chooseInMenu("Summer");
    EXPECT_EQ(folderNamed("Summer")->projects->size(), 2u);
    EXPECT_FALSE(screen.shows("Move")) << "moving ends it";

    screen.tap("ellipsis.circle");
    chooseInMenu("Select");
    screen.save("projects-selecting");
    screen.tap("Done");
    settle();
    EXPECT_FALSE(screen.shows("Move"));
    // The shortcut begins the choosing and takes all in one step, so there is no need for the
    // menu.
    screen.shortcut('a');
    EXPECT_TRUE(screen.shows("Move"));
    screen.press(UIKey::Code::deleteForward);
    settle();
    EXPECT_TRUE(screen.shows("Delete 2 projects?"));
    screen.tap("Cancel");
    settle();
    // Escape ends the choosing. The cancelled deletion before it has left both projects in place,
    // as the next question counts 2 again.
    screen.press(UIKey::Code::escape);
    EXPECT_FALSE(screen.shows("Move"));

    screen.tap("ellipsis.circle");
    chooseInMenu("Select all");
    screen.tap("Delete");
    settle();
    EXPECT_TRUE(screen.shows("Delete 2 projects?"));
    screen.tap("OK");
    settle();
    EXPECT_EQ(names(), QStringList());
    EXPECT_EQ(ProjectManager::shared()->tempProject, scratch) << "nobody could choose it";
    // Choosing all meant the root only, so what lies in the folder has outlived the deletion.
    EXPECT_EQ(folderNamed("Summer")->projects->size(), 2u);
}

TEST_F(BrowserTest, whatIsImportedLiesInTheFolderThatIsSeen) {
    const auto made = addProject("Wind");
    const QUrl file = inTemporary("wind.pellamproj");
    waitFor(made->exportArchive(file));
    ProjectManager::shared()->deleteProject(made->url());
    root()->addFolder("Summer");
    openBrowser();
    screen.tap("Summer");
    settle();
    // The browser is taken from the navigation controller and handed the file directly, as the
    // picker would do it. Since the folder was entered before, the top controller is the one that
    // shows "Summer".
    const auto browser = as<ProjectsViewController>(as<UINavigationController>(shelf)->topViewController());
    const auto picker = make<UIDocumentPickerViewController>(QStringList{"orvane.pellamproj"});
    browser->documentPickerDidPickDocuments(*picker, {file});
    EXPECT_TRUE(comes("All projects are here"));
    settle();
    EXPECT_EQ(names(), QStringList{"Wind"});
    // The import went into the folder and left nothing in the root.
    EXPECT_TRUE(root()->projects->empty());
    screen.press(UIKey::Code::escape);
    settle();
    EXPECT_TRUE(screen.shows("1 project")) << "back in the root";
}

TEST_F(BrowserTest, aProjectThatComesWithPhotosDoesNotOpenOverThem) {
    const auto session = AppSession::shared();
    int photos = 0, opened = 0;
    // Both handlers only count, so the test sees what the session would have opened without
    // opening it.
    session->openMedia = [&](const auto& files) { photos += int(files.size()); };
    session->openProject = [&](const auto&) { return ++opened > 0; };
    const auto made = addProject("Wind");
    const QUrl file = inTemporary("wind.pellamproj"), photo = inTemporary("photo.png");
    waitFor(made->exportArchive(file));
    // The project's own thumbnail serves as a photo, as it is a real PNG file.
    FileManager::copyItem(appendingPathComponent(made->url(), "thumbnail.png"), photo);
    openBrowser();
    // Both files come in a single call, and the photo must keep the project from opening. It is
    // imported all the same.
    session->openDocuments({photo, file});
    EXPECT_TRUE(comes("All projects are here"));
    EXPECT_EQ(photos, 1);
    EXPECT_EQ(opened, 0);
    // The session outlives this test while the handlers refer to its local counters, so they have
    // to be taken out before it returns.
    session->openMedia = nullptr;
    session->openProject = nullptr;
}

TEST_F(BrowserTest, aFullDiskIsToldWhateverWasAsked) {
    UIApplication::shared().openDocuments = [](const auto& files) { AppSession::shared()->openDocuments(files); };
    const auto made = addProject("Wind");
    const QUrl file = inTemporary("wind.pellamproj");
    waitFor(made->exportArchive(file));
    openBrowser();
    const auto choose = [this](const char* entry) {
        screen.openMenu("Wind");
        chooseInMenu(entry);
    };
    // Four ways to ask for something that has to be written. Each must end in the same message and
    // leave the one project under its old name, which the next round needs in order to find it.
    const std::pair<const char*, std::function<void()>> asked[] = {
        {"duplicate", [&] { choose("Duplicate"); }},
        {"share", [&] { choose("Share"); }},
        {"rename",
         [&] {
             choose("Rename");
             screen.type("Sea");
             screen.press(UIKey::Code::enter);
         }},
        {"import", [&] { screen.dropFiles({file.toLocalFile()}); }},
    };
    // The disk becomes full only here, as the project, its archive and the list had to be written
    // before. It stays so until the end of the test.
    const FullDisk full(16);
    for (const auto& [what, ask] : asked) {
        ask();
        EXPECT_TRUE(comes("The disk is full. Free up some space, then try again.")) << what;
        screen.wait(0.5);
        screen.tap("OK");
        settle();
        EXPECT_EQ(names(), QStringList{"Wind"}) << what;
    }
}

TEST_F(BrowserTest, whoeverAsksForAPictureThatIsStillMadeGetsIt) {
    const auto project = addProject("Wind");
    addText(*project, "Inter");
    // Without its file the picture has to be made anew, which takes time.
    FileManager::removeItem(appendingPathComponent(project->url(), "thumbnail.png"));
    int shown = 0;
    // Both requests are made in the same turn, so the second comes while the first is still at
    // work. Only real pictures are counted, so if one caller were forgotten or given null, the
    // count would stop at 1 and the wait would fail.
    for (int cell = 0; cell < 2; ++cell)
        loadProjectThumbnail(project, [&](const Ref<UIImage>& picture) { shown += picture ? 1 : 0; });
    EXPECT_TRUE(runUntil([&] {
        screen.wait(0.001);
        return shown == 2;
    }));
}

TEST_F(BrowserTest, whatHasNoPlaceYetIsListedInItsShapeOnAnotherDay) {
    const auto made = ProjectManager::shared()->createTempProject();
    made->model(0)->setCanvasType(CanvasType::canvas2x1, {});
    setPicture(*made, QImage(600, 300, QImage::Format_RGB32));
    waitFor(made->save());
    // The temporary project was saved, so the new manager can find it on disk.
    ProjectManager::replaceShared(nullptr);
    openBrowser();
    // Goes through the views in depth and returns the first list cell, or null if there is none.
    // It is a std::function because it has to call itself.
    const std::function<Ref<UIView>(const UIView&)> tileIn = [&](const UIView& view) -> Ref<UIView> {
        for (const auto& each : view.subviews())
            if (const auto tile = as<ListCell>(each) ? each : tileIn(*each)) return tile;
        return nullptr;
    };
    const Ref<UIView> tile = tileIn(screen.window());
    ASSERT_TRUE(tile);
    // The canvas is twice as wide as it is high, and the tile has to show that.
    EXPECT_GT(tile->bounds().width(), tile->bounds().height());
}

TEST_F(BrowserTest, projectsStandInTheChosenOrder) {
    struct Sample {
        const char* name;
        CanvasType shape;
        double changed;
        bool isFavorite;
    };
    for (const Sample& sample : {Sample{"Old", CanvasType::canvas2x3, 100, false},
                                 {"New", CanvasType::canvas9x16, 300, true},
                                 {"Middle", CanvasType::canvas4x5, 200, false}}) {
        const auto project = addProject(sample.name, sample.shape);
        // Set after addProject, so that the dates are those of the sample and not of the moment of
        // saving.
        project->modificationDate = Date{sample.changed};
        project->isFavorite = sample.isFavorite;
        // The pause sets the times of adding clearly apart, so the order by date added is Old,
        // New, Middle.
        screen.wait(1);
    }
    openBrowser();
    // The last changed comes first unless something else is chosen: 300, 200, 100.
    EXPECT_EQ(names(), (QStringList{"New", "Middle", "Old"}));
    const auto choose = [&](const char* entry) {
        screen.tap("ellipsis.circle");
        chooseInMenu("Sort");
        chooseInMenu(entry);
        return names();
    };
    // Choosing the order that already holds turns it round, here to 100, 200, 300. The two choices
    // by date added below do the same.
    EXPECT_EQ(choose("By last change"), (QStringList{"Old", "Middle", "New"}));
    EXPECT_EQ(choose("By date added"), (QStringList{"Old", "New", "Middle"}));
    EXPECT_EQ(choose("By date added"), (QStringList{"Middle", "New", "Old"}));
    // The narrowest comes first: 9 to 16 is 0.56, 2 to 3 is 0.67 and 4 to 5 is 0.8.
    EXPECT_EQ(choose("By format"), (QStringList{"New", "Old", "Middle"}));
    EXPECT_EQ(choose("Favorites first"), (QStringList{"New", "Old", "Middle"}));
    // This makes a new controller, so the order has to come from somewhere outside the old one.
    openBrowser();
    EXPECT_EQ(names(), (QStringList{"New", "Old", "Middle"})) << "it is remembered";
}

TEST(ProjectsSortOrderTest, isStoredByTheNameOfItsKey) {
    using Order = ProjectsSortOrder;
    // The key names the order and "_0" holds its direction. Without a direction the object is
    // empty. Stored settings depend on these exact words, so changing them would make older ones
    // unreadable.
    EXPECT_EQ(encodeJSON(Order()), R"({"modifiedDate":{"_0":false}})");
    EXPECT_EQ(encodeJSON(Order{Order::aspect, std::nullopt}), R"({"aspect":{}})");
    EXPECT_EQ(decodeJSON<Order>(R"({"addedDate":{}})"), (Order{Order::addedDate, std::nullopt}));
    // Exactly one key is allowed: two are refused, and so is none.
    EXPECT_THROW(decodeJSON<Order>(R"({"addedDate":{},"aspect":{}})"), DecodingError);
    EXPECT_THROW(decodeJSON<Order>("{}"), DecodingError);
}

TEST_F(BrowserTest, aProjectOpensFromItsCell) {
    addProject("Wind");
    openBrowser();
    // A point near the lower right corner, far from the cell. Its colour tells whether the editor
    // has reached that far.
    const auto corner = [this] { return screen.picture(1).pixelColor(380, 830); };
    const QColor floor = corner();
    screen.touchDown("Wind");
    screen.wait(0.05);
    screen.touchUp();
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows("Editing Wind"));
    // The editor is already there but still growing, so the corner shows the list as before. After
    // another 0.4 it has taken on the colour of the editor page.
    EXPECT_EQ(corner(), floor) << "it grows";
    screen.wait(0.4);
    EXPECT_NE(corner(), floor);
}

TEST_F(BrowserTest, aProjectThatIsDeletedWhileItOpensStaysClosed) {
    const auto made = addProject("Wind");
    addText(*made, "Inter");
    waitFor(made->save());
    // Its text has to be painted again.
    ProjectManager::replaceShared(make<ProjectManager>());
    openBrowser();
    // Its page is there, and the text not yet.
    const Ref<Project> opened = ProjectManager::shared()->allProjects->begin()->second;
    // The first value is left out, so this runs at the next change of the page, in the midst of
    // opening. The deletion is put on the main queue so that it does not happen inside the
    // notification itself. The token has to live on, or nothing would be heard.
    const Token reading = opened->currentModel.publisher().dropFirst().sink([&](const auto&) {
        DispatchQueue::main().async([&] { ProjectManager::shared()->deleteProject(made->url()); });
    });
    screen.touchDown("Wind");
    screen.touchUp();
    settle();
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Editing Wind")) << "nothing of it would be saved";
}

TEST_F(BrowserTest, whoeverLeavesWhileAProjectOpensIsNotCalledBack) {
    root()->addFolder("Autumn");
    // The folder has to be on disk, as the manager is replaced below and the new one must find it.
    ProjectManager::shared()->saveRootFolder();
    for (const auto& [name, folder] : {std::pair("Wind", folderNamed("Autumn")), {"Sea", root()}}) {
        const auto made = addProject(name, CanvasType::canvas9x16, folder);
        addText(*made, "Inter");
        waitFor(made->save());
    }
    // Their texts have to be painted again.
    ProjectManager::replaceShared(make<ProjectManager>());
    // The list is presented over another controller instead of being the root, so that leaving it
    // is possible at all. That is why openBrowser is not used here.
    const auto desk = make<UIViewController>();
    screen.window().setRootViewController(desk);
    shelf = make<UINavigationController>(make<ProjectsViewController>());
    shelf->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    desk->present(shelf, false);
    settle();

    // Opens a project and presses escape as soon as its page has changed for the first time, which
    // is before the editor comes. The name must belong to an existing project, as the result of
    // the search is used without a check.
    const auto openAndLeave = [this](const char* name) {
        const auto& all = ProjectManager::shared()->allProjects.get();
        const Ref<Project> opened =
            std::ranges::find_if(all, [&](const auto& each) { return each.second->name == name; })->second;
        // Its page is there, and the text not yet.
        const Token reading = opened->currentModel.publisher().dropFirst().sink(
            [&](const auto&) { DispatchQueue::main().async([&] { screen.press(UIKey::Code::escape); }); });
        screen.touchDown(name);
        screen.touchUp();
        settle();
        EXPECT_FALSE(screen.shows(QString("Editing ") + name));
    };
    screen.tap("Autumn");
    settle();
    // The same key leads out one step at a time: here from the folder to the list, and with "Sea"
    // from the list to the desk behind it.
    openAndLeave("Wind");
    EXPECT_TRUE(screen.shows("Autumn")) << "out of the folder";
    openAndLeave("Sea");
    EXPECT_FALSE(desk->presentedViewController()) << "out of the list";
}

TEST_F(BrowserTest, aDamagedProjectSaysSoAndStaysAsItIs) {
    const auto project = addProject("Wind");
    const QUrl record = appendingPathComponent(project->url(), "project.plist");
    QByteArray damaged = FileManager::read(record);
    // One key gets a wrong name while the file stays well formed, so only this part of the record
    // can't be read.
    damaged.replace("\"canvasType\"", "\"canvasTypo\"");
    FileManager::write(damaged, record);
    ProjectManager::replaceShared(nullptr);
    openBrowser();
    screen.tap("Wind");
    settle();
    EXPECT_TRUE(screen.shows("Part of this project can't be read"));
    screen.tap("OK");
    settle();
    EXPECT_TRUE(screen.shows("Editing Wind")) << "what can be read can be seen";
    // Opening must not write over the record, or the part that could not be read would be lost for
    // good. So the bytes are compared.
    EXPECT_EQ(FileManager::read(record), damaged);
}

TEST_F(BrowserTest, aProjectOfANewerProgramIsSeenAsFarAsItIsKnown) {
    const auto project = addProject("Wind");
    // Two equal texts, of which only the last is changed below. The first stays readable, so there
    // is something left to paint.
    addText(*project, "Futurette-Regular");
    addText(*project, "Futurette-Regular");
    waitFor(project->save());
    const QUrl record = appendingPathComponent(project->url(), "project.plist"),
               picture = appendingPathComponent(project->url(), "thumbnail.png");
    QByteArray newer = FileManager::read(record);
    const qsizetype last = newer.lastIndexOf("\"itemType\"");
    // If the key were not found, the position would be -1 and the replacement would make no sense,
    // so the test stops here.
    ASSERT_GT(last, 0);
    // Replaces everything from the key up to the next comma, which itself stays. So the type
    // becomes an unknown one, whatever it was, and the rest of the record is untouched.
    newer.replace(last, newer.indexOf(',', last) - last, "\"itemType\":\"hologram\"");
    FileManager::write(newer, record);
    // The picture is removed so that the list has to paint it again from a record it knows only in
    // part. The record itself must stay as it is.
    FileManager::removeItem(picture);
    ProjectManager::replaceShared(nullptr);
    openBrowser();
    EXPECT_TRUE(runUntil([&] { return FileManager::fileExists(picture); }));
    EXPECT_EQ(FileManager::read(record), newer);
}

TEST_F(BrowserTest, aMissingFontIsReplacedIfThePersonWants) {
    const auto project = addProject("Wind");
    addText(*project, "Lost");
    waitFor(project->save());
    ProjectManager::replaceShared(nullptr);
    openBrowser();
    screen.tap("Wind");
    settle();
    EXPECT_TRUE(screen.shows("Lost")) << screen.text().toStdString();
    screen.tap("Use another font");
    settle();
    EXPECT_TRUE(screen.shows("Editing Wind"));
    // Waits for the changed project to be on disk before the manager goes. Otherwise the second
    // opening might still read the old font and ask again.
    ProjectManager::shared()->allProjects->begin()->second->finishSaving();
    ProjectManager::replaceShared(nullptr);
    openBrowser();
    screen.tap("Wind");
    settle();
    EXPECT_TRUE(screen.shows("Editing Wind")) << "for good";
}

TEST_F(BrowserTest, aMissingStickerKeepsNobodyOut) {
    // A sticker from a pack that the catalogue does not have, beside a font that is missing too.
    // The person is asked about the font first, then told in general words that something is
    // missing, and gets into the editor after both.
    const auto sticker = make<Sticker>();
    sticker->packID = "Gone";
    sticker->stickerID = "far.png";
    const auto project = addProject("Wind");
    project->model(0)->addModel(
        make<EditorPreviewModel>(sticker, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0.2, 0.2, 0.5, 0.25)));
    addText(*project, "Lost");
    waitFor(project->save());
    ProjectManager::replaceShared(nullptr);
    openBrowser();
    screen.tap("Wind");
    settle();
    EXPECT_FALSE(screen.shows("far.png")) << "the names of files mean nothing to people";
    screen.tap("Use another font");
    settle();
    EXPECT_TRUE(screen.shows("Something is missing"));
    screen.tap("OK");
    settle();
    EXPECT_TRUE(screen.shows("Editing Wind"));
    const auto reopened = ProjectManager::shared()->allProjects->begin()->second;
    waitFor(reopened->save());
    // The missing sticker is still in the record after saving, so it is not lost by opening the
    // project without it.
    EXPECT_TRUE(FileManager::read(appendingPathComponent(reopened->url(), "project.plist")).contains("far.png"));
}

TEST_F(BrowserTest, aProjectWaitsForWhatTheCatalogueStillSends) {
    const auto font = ItemsManager::shared()->items->textFonts.front();
    const auto project = addProject("Wind");
    addText(*project, font->id);
    waitFor(project->save());
    ProjectManager::replaceShared(nullptr);
    // The list is not open yet, so its cell starts out with a font that still has to be fetched.
    // Until then it shows the cloud in place of the heart.
    font->isDownloadable = true;
    font->isDownloaded = false;
    openBrowser();
    EXPECT_FALSE(screen.shows("heart"));
    screen.tap("cloud.download");
    settle();
    // The cloud only asks for the download and does not open the project. A tap on the project
    // itself does, even though the font is still missing.
    EXPECT_FALSE(screen.shows("Editing Wind"));
    screen.tap("Wind");
    settle();
    EXPECT_TRUE(screen.shows("Something is missing")) << "a download that fails keeps nobody out";

    screen.tap("OK");
    settle();
    EXPECT_TRUE(screen.shows("Editing Wind"));
    // Closes the editor, which lies on top, to get back to the list.
    topPresentedViewController()->dismiss(false);
    settle();

    const QUrl picture = appendingPathComponent(project->url(), "thumbnail.png");
    // With the picture gone and the font marked as here, the list has to notice the change by
    // itself, paint the picture again and show the heart instead of the cloud.
    FileManager::removeItem(picture);
    font->isDownloaded = true;
    screen.wait(1);
    EXPECT_TRUE(runUntil([&] { return FileManager::fileExists(picture); })) << "now it has all items";
    EXPECT_FALSE(screen.shows("cloud.download"));
    screen.tap("heart");
    EXPECT_TRUE(ProjectManager::shared()->allProjects->begin()->second->isFavorite);
    screen.tap("Wind");
    settle();
    EXPECT_TRUE(screen.shows("Editing Wind"));
}

TEST_F(BrowserTest, aProjectIsOfferedAsATemplateUnderItsAuthorsName) {
    addProject("Wind");
    openBrowser();
    screen.openMenu("Wind");
    chooseInMenu("Offer as a template");
    settle();
    // No address of a server has been set yet, so the offer ends in an explanation. The second
    // half of the test sets one and asks again.
    EXPECT_TRUE(screen.shows("The templates here come with the program, so nobody else would see yours. You can share "
                             "the project itself."));
    screen.tap("OK");
    settle();

    TestServer server;
    // The server refuses, and its own words have to reach the person. It is declared here because
    // it must live until the answer has come.
    server.answer("/api/projects/", {.status = 403, .body = "We have too many of wind."});
    TemplatesNetwork::shared()->baseURLString = server.url("").toString();
    screen.openMenu("Wind");
    chooseInMenu("Offer as a template");
    ASSERT_TRUE(comes("Offer a template"));
    settle();
    screen.type("Anna");
    EXPECT_TRUE(screen.shows("Anna")) << "the name comes first";
    screen.tap("Send");
    settle();
    EXPECT_TRUE(screen.shows("Write your Instagram name, so that we can credit you."));
    screen.tap("OK");
    settle();
    // Nothing is tapped in between: after the message the typing goes into the field that was
    // still empty.
    screen.type("anna.makes");
    EXPECT_TRUE(screen.shows("anna.makes"));
    screen.save("template-sender");
    screen.tap("Send");
    EXPECT_TRUE(comes("We have too many of wind."));
}

TEST_F(BrowserTest, fontsAndFilesFromOutsideAreTakenOrRefusedWithAWord) {
    UIApplication::shared().openDocuments = [](const auto& files) { AppSession::shared()->openDocuments(files); };
    openBrowser();
    // Writes a small file into the temporary directory and returns its local path, in the form
    // that dropFiles takes.
    const auto write = [](const char* name, const QByteArray& content) {
        const QUrl file = inTemporary(name);
        FileManager::write(content, file);
        return file.toLocalFile();
    };
    const auto ownFonts = [] {
        return std::ranges::count_if(ItemsManager::shared()->items->textFonts,
                                     [](const auto& font) { return font->isCustom; });
    };
    // The number of fonts is a running total. The first case adds one and the others add none, so
    // it stays at 1 and the order of the cases matters.
    const struct {
        QString file;
        const char* answer;
        int fonts;
    } cases[] = {
        {inSourceTree("resources/fonts/Inter-Regular.ttf"), "1 font added", 1},
        {write("broken.ttf", "no font"), "The font can't be read", 1},
        {write("notes.txt", "x"), "Vantile can't open this file", 1},
        {write("broken.pellamproj", "no archive"), "The project can't be opened", 1},
    };
    for (const auto& [file, answer, fonts] : cases) {
        screen.dropFiles({file});
        // The answer also shows how a file is judged: by its ending first, as the same kind of
        // useless content gives a different message for a font, a text and a project.
        EXPECT_TRUE(comes(answer)) << screen.text().toStdString();
        EXPECT_EQ(ownFonts(), fonts);
        screen.wait(4);
    }
}
