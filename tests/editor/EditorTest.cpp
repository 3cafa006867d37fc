#include "tests/editor/EditorTest.h"

#include "Vantile/browser/MainViewController.h"

#include <QFile>

using namespace Qt::StringLiterals;

TEST_F(EditorTest, aStoryIsMadeAndFoundAgain) {
    newProject();
    screen.save("editor-empty");
    addPhoto("Background", "tower.jpg");
    EXPECT_TRUE(page().backgroundModel);
    addPhoto("Photo", "boat.jpg");
    ASSERT_EQ(elements().size(), 1u);
    screen.save("editor-photo");

    const Ref<EditorPreviewModel> photo = elements()[0];
    const CGRect before = photo->normFrame;
    screen.drag(placeOf(*photo), {40, -120});
    screen.wait(0.3);
    EXPECT_LT(photo->normFrame->origin.y, before.origin.y - 0.1);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(photo->normFrame.get(), before);
    screen.tap("Redo");
    screen.wait(0.3);
    EXPECT_LT(photo->normFrame->origin.y, before.origin.y - 0.1);

    addText("make a wish");
    screen.save("editor-typing");
    endTyping();
    screen.save("editor-text");
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements().back()->additionalInfo->currentText.get(), u"make a wish");
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(elements().size(), 1u) << "a text is one step, however long it was typed";
    screen.tap("Redo");
    screen.wait(0.3);

    const QString id = editor()->project->id;
    closeEditor();
    restart();
    screen.tap("Projects");
    see(id.toUtf8());
    waitFor("its picture", [&] { return screen.picture(1).pixelColor(195, 100).red() > 200; });
    screen.wait(0.5);
    screen.save("editor-projects");
    tapProject();
    screen.save("editor-again");
    ASSERT_TRUE(editor());
    EXPECT_EQ(editor()->project->id, id);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements().back()->additionalInfo->currentText.get(), u"make a wish");
    EXPECT_TRUE(page().backgroundModel);

    screen.tap("Share");
    see("Save");
    screen.wait(0.6);
    screen.save("editor-share");
}

TEST_F(EditorTest, aStickerAndAColouredText) {
    newProject();
    screen.tap("Add");
    screen.wait(0.5);
    screen.tap("Sticker");
    screen.wait(0.6);
    screen.save("editor-stickers");
    screen.tap("Scribbles");
    screen.wait(0.5);
    screen.save("editor-pack");
    screen.tap("Scribbles/arrow.png");
    waitFor("the stickers close", [&] { return !editor()->presentedViewController(); });
    screen.wait(0.5);
    screen.save("editor-sticker");
    ASSERT_EQ(elements().size(), 1u);

    addText("hello");
    endTyping();
    screen.tap("Color");
    screen.wait(0.6);
    screen.save("editor-color");
    closePanel();
    screen.tap("Copy");
    see("Copied");
    screen.wait(0.3);
    screen.tap("More");
    screen.wait(0.4);
    screen.save("editor-more");
    screen.tap("Paste");
    screen.wait(0.4);
    ASSERT_EQ(elements().size(), 3u);
    EXPECT_EQ(elements().back()->additionalInfo->currentText.get(), u"hello");
    EXPECT_NE(elements().back()->id, elements()[1]->id);
}

TEST_F(EditorTest, aPageGetsAShapeAndABackdrop) {
    newProject();
    screen.tap("More");
    screen.wait(0.4);
    screen.tap("Page size");
    screen.wait(0.6);
    screen.save("editor-canvas");
    screen.tap("Square");
    screen.wait(0.5);
    EXPECT_EQ(page().canvasType.get(), CanvasType::canvas1x1);
    screen.save("editor-canvas-other");
    screen.tap("Save");
    screen.wait(0.6);
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(page().canvasType.get(), CanvasType::canvas9x16);

    screen.tap("Backdrop");
    screen.wait(0.8);
    screen.save("editor-backdrops");
    screen.tap("SoftLight/mint.webp");
    screen.wait(0.6);
    screen.save("editor-backdrop");
    closePanel();
    EXPECT_TRUE(page().backdropModel);
}

TEST_F(EditorTest, aFilmBehindAText) {
    newFilm(2);
    addText("sea");
    endTyping();
    screen.save("editor-film");
    screen.fling("Color", {-300, 0});
    screen.wait(2);
    screen.save("editor-film-strip");
    const QUrl folder = editor()->project->url();
    closeEditor();
    EXPECT_TRUE(FileManager::fileExists(appendingPathComponent(folder, "thumbnail.png")));
}

TEST_F(EditorTest, aPictureWithoutAllItemsIsNotKept) {
    newProject();
    addText("sea");
    endTyping();
    const auto font = editor()->project->allItems().front();
    const QUrl picture = appendingPathComponent(editor()->project->url(), "thumbnail.png");
    font->isDownloadable = true;
    font->isDownloaded = false;
    closeEditor();
    EXPECT_FALSE(FileManager::fileExists(picture));
    font->isDownloadable = false;
}

TEST_F(EditorTest, aSecondPage) {
    newProject();
    addPhoto("Background", "tower.jpg");
    screen.tap("Pages");
    screen.wait(0.5);
    screen.tap("Add page");
    screen.wait(0.6);
    EXPECT_EQ(editor()->project->numberOfPages.get(), 2);
    const auto stripShows = [&](int x, int y, const char* color) {
        const QColor seen = screen.picture(1).pixelColor(x, y);
        return color == u"red"_s ? seen.red() > seen.blue() + 60 : seen.blue() > seen.red() + 40;
    };
    EXPECT_TRUE(stripShows(195, 745, "red")) << "the new page has the same photo behind it";
    addPhoto("Photo", "boat.jpg");
    ASSERT_EQ(elements().size(), 1u);

    // Faster than pictures are taken.
    for (const char* step : {"Undo", "Undo", "Undo", "Redo", "Redo", "Redo"}) {
        screen.tap(step);
        screen.wait(0.1);
    }
    waitFor("both pictures", [&] { return stripShows(129, 745, "red") && stripShows(195, 779, "blue"); });
    screen.save("editor-pages");
    screen.tap("1");
    screen.wait(0.8);
    EXPECT_EQ(editor()->project->currentPage.get(), 0);
    EXPECT_TRUE(elements().empty());
    screen.tap("Close");
    screen.wait(0.5);
    screen.save("editor-first-page");

    // Both take the shape that one gets, and so do their pictures.
    screen.tap("More");
    screen.wait(0.4);
    screen.tap("Page size");
    screen.wait(0.8);
    screen.tap("Square");
    screen.wait(0.5);
    screen.tap("Save");
    screen.wait(0.8);
    screen.tap("Pages");
    waitFor("square pictures", [&] {
        return std::ranges::all_of(editor()->project->models(), [](const Ref<EditorModel>& each) {
            const CGSize size = each->pageThumbnail->size();
            return std::abs(size.width - size.height) < 5;
        });
    });
    screen.save("editor-square-pages");
    closeEditor();
}

TEST_F(EditorTest, whatIsEmptyLeavesNothingBehind) {
    newProject();
    const QUrl folder = editor()->project->url();
    addText("");
    screen.press(UIKey::Code::escape);
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    EXPECT_TRUE(elements().empty());
    closeEditor();
    EXPECT_FALSE(FileManager::fileExists(folder));
}

TEST_F(EditorTest, theStripChangesWhatIsSelected) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const Ref<EditorPreviewModel> photo = elements()[0];
    screen.drag("Corners", {-240, 0});
    screen.wait(1);
    screen.tap("Opacity");
    screen.wait(0.3);
    screen.save("editor-opacity");
    screen.drag({300, 806}, {-120, 0});
    EXPECT_LT(photo->additionalInfo->alpha, 0.9);
    screen.tap("Settings");
    screen.wait(0.6);
    screen.save("editor-panel");
    screen.tap("Shadow");
    screen.wait(0.6);
    screen.save("editor-panel-shadow");
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(photo->additionalInfo->alpha.get(), 1) << "a drag is one step";
    screen.tap(placeOf(*photo));
    screen.wait(0.3);
    screen.fling("Mask", {-250, 0});
    screen.wait(2);
    screen.fling({200, 806}, {-250, 0});
    screen.wait(2);
    screen.save("editor-strip-end");
    screen.tap("Filter");
    screen.wait(0.8);
    screen.save("editor-strip-filter");
    screen.tap("Close");
    screen.wait(0.3);
    screen.tap("Delete");
    screen.wait(0.3);
    EXPECT_TRUE(elements().empty());
}

TEST_F(EditorTest, whatCannotBeSavedIsNotLost) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    // A folder in its place cannot be replaced by the file.
    const QUrl folder = editor()->project->url(), file = appendingPathComponent(folder, "project.plist");
    screen.wait(1);
    waitFor("it is saved", [&] { return FileManager::fileExists(file); });
    FileManager::removeItem(file);
    FileManager::createDirectory(appendingPathComponent(file, "in the way"));
    screen.tap("Back");
    see("Your changes are not saved yet");
    screen.wait(0.5);
    screen.save("editor-not-saved");
    ASSERT_TRUE(editor());
    FileManager::removeItem(file);
    screen.tap("Try again");
    waitFor("the editor closes", [&] { return !editor(); });
    EXPECT_TRUE(QFile::exists(file.toLocalFile()));
}

TEST_F(EditorTest, layersAndMenus) {
    newProject();
    addPhoto("Background", "tower.jpg");
    addPhoto("Photo", "boat.jpg");
    const auto photo = elements().front();
    screen.openMenu(placeOf(*photo));
    screen.wait(0.5);
    screen.save("editor-menu");
    screen.tap("Duplicate");
    screen.wait(0.5);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_NE(placeOf(*elements()[0]), placeOf(*elements()[1])) << "both are seen";
    screen.tap("Layers");
    screen.wait(0.5);
    screen.save("editor-layers");
    screen.openMenu("BACKGROUND");
    screen.wait(0.5);
    screen.tap("Delete");
    screen.wait(0.5);
    EXPECT_FALSE(page().backgroundModel.get());
    screen.shortcut('z');
    screen.wait(0.5);
    EXPECT_TRUE(page().backgroundModel.get());
    closeEditor();
}

TEST_F(EditorTest, lettersThatMoveAreAProjectOnceSomethingIsTyped) {
    for (const char* text : {"", "JUMP"}) {
        as<MainViewController>(screen.window().rootViewController())->openItem(ItemsManager::shared()->item("Jelly"));
        waitFor("the editor opens", [&] { return editor() != nullptr; });
        screen.wait(0.6);
        if (*text) screen.type(text);
        screen.press(UIKey::Code::escape);
        screen.wait(0.5);
        closeEditor();
        EXPECT_EQ(ProjectManager::shared()->tempProject.get() != nullptr, *text != 0) << text;
    }
}
