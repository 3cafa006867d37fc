#include "PhotoEditorKit/model/EditState.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/Coder.h"
#include "tests/editor/EditorTest.h"

#include <QFile>

#include <cmath>
#include <set>

using namespace Qt::StringLiterals;

TEST_F(EditorTest, keysUndoWhilePanelIsOpen) {
    newProject();
    addText("waves");
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    const Ref<EditorPreviewModel> text = elements()[0];
    const auto color = [&] { return as<Font>(text->item.get())->tintColor.get(); };
    const auto before = color();
    screen.tap("Color");
    screen.wait(0.6);
    screen.tap({95, 592});
    screen.wait(0.3);
    const auto chosen = color();
    ASSERT_FALSE(chosen == before);

    const auto isRinged = [&] {
        const QImage shown = screen.picture(1);
        return shown.pixelColor(102, 579).lightness() > 200;
    };
    screen.save("keys-chosen");
    EXPECT_TRUE(isRinged());
    screen.shortcut('z');
    EXPECT_EQ(color(), before);
    screen.wait(0.3);
    screen.save("keys-undone");
    EXPECT_FALSE(isRinged()) << "the panel shows what the text has now";
    EXPECT_TRUE(editor()->presentedViewController()) << "the panel stays";
    screen.shortcut('z', true);
    EXPECT_EQ(color(), chosen);
    screen.shortcut('z');
    screen.shortcut('z');
    screen.wait(0.6);
    EXPECT_TRUE(elements().empty());
    EXPECT_FALSE(editor()->presentedViewController()) << "it has nothing to change any more";
    EXPECT_TRUE(screen.shows("Add"));
    screen.shortcut('y');
    EXPECT_EQ(elements().size(), 1u);
}

TEST_F(EditorTest, escapeClosesWhatIsOpenStepByStep) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    screen.tap("Layers");
    screen.wait(0.5);
    ASSERT_TRUE(editor()->layerView->isExpanded());
    screen.press(UIKey::Code::escape);
    EXPECT_FALSE(editor()->baseEditorView->focusedPreview->preview);
    screen.press(UIKey::Code::escape);
    EXPECT_FALSE(editor()->layerView->isExpanded());
}

TEST_F(EditorTest, pageKeepsItsPictureWhileItsScreenLeaves) {
    newProject();
    addPhoto("Background", "tower.jpg");
    screen.wait(0.5);
    const Ref<EditorViewController> leaving = editor();
    screen.tap("Back");
    waitFor("the change of screens", [&] { return leaving->view()->layer()->animation(u"position"_s) || !editor(); });
    EXPECT_TRUE(leaving->project->currentModel->backgroundModel->realtimeImage);
    waitFor("the end", [&] { return !editor(); });
    waitFor("its pictures go", [&] { return !leaving->project->currentModel->backgroundModel->realtimeImage; });
}

TEST_F(EditorTest, eachPastedCopyIsSeen) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    screen.shortcut('c');
    screen.wait(0.5);
    for (int copy = 0; copy < 3; ++copy)
        screen.shortcut('v');
    waitFor("the copies", [&] { return elements().size() == 4; });
    std::set<double> places;
    for (const auto& element : elements())
        places.insert(std::round(1000 * element->normFrame->minX()));
    EXPECT_EQ(places.size(), 4u);
    closeEditor();
}

TEST_F(EditorTest, aCopiedPhotoKeepsItsGroundAndItsEditsWhenItsProjectIsGone) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto photo = as<Sticker>(elements()[0]->item.get());
    const QUrl ground = appendingPathComponent(*page().projectURL, u"ground.jpg"_s);
    FileManager::write("the whole photo", ground);
    photo->cutoutSource = CutoutSource{*photo->pictureName(), u"ground.jpg"_s, {}};
    const QUrl cleaned = appendingPathComponent(*page().projectURL, u"cleaned.png"_s);
    FileManager::write("without the cable", cleaned);
    const QByteArray edits = encodeJSON(EditState{.bakedBaseFile = u"cleaned.png"_s});
    photo->photoEditState = edits;
    screen.shortcut('c');
    screen.wait(0.5);
    // A project that is being saved would miss it.
    finishSaving();
    FileManager::removeItem(ground);
    FileManager::removeItem(cleaned);
    screen.shortcut('v');
    waitFor("the copy", [&] { return elements().size() == 2; });
    EXPECT_EQ(FileManager::read(ground), "the whole photo");
    EXPECT_EQ(FileManager::read(cleaned), "without the cable");
    for (const auto& element : elements()) {
        EXPECT_TRUE(as<Sticker>(element->item.get())->sourceOfCutout());
        EXPECT_EQ(as<Sticker>(element->item.get())->photoEditState.get(), edits);
    }
    closeEditor();
}

TEST_F(EditorTest, keysCutAndDuplicateWhatIsSelected) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const QString source = elements()[0]->id;
    screen.shortcut('d');
    EXPECT_EQ(elements().size(), 2u);
    EXPECT_EQ(page().rootGroup->tree->back(), source) << "the copy lies on it";
    screen.shortcut('z');
    EXPECT_EQ(editor()->baseEditorView->focusedModelID, source) << "as before";
    screen.shortcut('d');
    screen.shortcut('x');
    EXPECT_EQ(elements().size(), 1u);
    screen.shortcut('x');
    EXPECT_EQ(elements().size(), 1u) << "nothing is selected";
    screen.wait(0.5);
    screen.shortcut('v');
    waitFor("what was cut", [&] { return elements().size() == 2; });
    screen.shortcut('z');
    screen.shortcut('z');
    EXPECT_EQ(elements().size(), 2u) << "cutting is a step of its own";
    screen.shortcut('s');
    see("Saved");
    closeEditor();
}

TEST_F(EditorTest, arrowsMoveACopyWhereverTheKeysAre) {
    using enum UIKey::Code;
    newProject();
    addPhoto("Photo", "boat.jpg");
    screen.press(escape);
    const auto canvas = onScreen<CanvasView>();
    for (int tries = 0; tries < 30 && !canvas->isFirstResponder(); ++tries)
        screen.press(tab);
    screen.press(right);
    ASSERT_TRUE(editor()->baseEditorView->focusedPreview->preview) << "an arrow chooses";
    screen.shortcut('d');
    ASSERT_EQ(elements().size(), 2u);
    const double before = elements()[1]->normFrame->minX();
    screen.press(right);
    EXPECT_GT(elements()[1]->normFrame->minX(), before);

    screen.shortcut('c');
    screen.wait(0.5);
    screen.press(tab);
    ASSERT_FALSE(canvas->isFirstResponder()) << "they are on a button";
    screen.shortcut('v');
    waitFor("what was pasted", [&] { return elements().size() == 3; });
    const double pasted = elements()[2]->normFrame->minX();
    screen.press(right);
    EXPECT_GT(elements()[2]->normFrame->minX(), pasted);
    closeEditor();
}

TEST_F(EditorTest, projectThatWasNeverClosedHasItsPictureInTheList) {
    newProject();
    addPhoto("Background", "tower.jpg");
    const Ref<Project> project = editor()->project;
    const QString picture = appendingPathComponent(project->url(), "thumbnail.png").toLocalFile();
    waitFor("the project is saved",
            [&] { return QFile::exists(appendingPathComponent(project->url(), "project.plist").toLocalFile()); });
    screen.wait(2);
    project->finishSaving();
    ASSERT_FALSE(QFile::exists(picture));
    restart();
    screen.tap("Projects");
    waitFor("its picture", [&] { return QFile::exists(picture); });
    screen.wait(0.5);
    waitFor("its cell", [&] { return screen.picture(1).pixelColor(195, 200).red() > 200; });
    screen.save("projects-after-the-end");
}

TEST_F(EditorTest, aProjectOpensOnThePageOfItsPicture) {
    newProject();
    addPhoto("Background", "tower.jpg");
    const Ref<Project> project = editor()->project;
    project->addPage();
    addPhoto("Background", "boat.jpg");
    ASSERT_EQ(project->currentPage, 1);
    closeEditor();
    const QImage picture(appendingPathComponent(project->url(), "thumbnail.png").toLocalFile());
    const QColor seen = picture.pixelColor(picture.rect().center());
    EXPECT_GT(seen.red(), seen.blue() + 80) << "the tower is tomato red, the boat blue";
    openProject(project->id);
    EXPECT_EQ(editor()->project->currentPage, 0);
}

TEST_F(EditorTest, theTipAboutTheShadowWaitsForOne) {
    newProject();
    addText("waves");
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    editor()->showEditToolbar(editor()->baseEditorView->focusedPreview->preview, ToolbarItems::shadow);
    screen.wait(0.6);
    EXPECT_FALSE(screen.shows("Drag to move the shadow"));
    elements()[0]->additionalInfo->shadowEnabled = true;
    screen.wait(0.3);
    screen.save("shadow-tip");
    EXPECT_TRUE(screen.shows("Drag to move the shadow"));
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    closeEditor();
}

TEST_F(EditorTest, escapeClosesTheColourWheelBeforeItsPanel) {
    newProject();
    addText("tea");
    endTyping();
    screen.tap("Color");
    screen.wait(0.8);
    screen.tap("color wheel");
    screen.wait(0.8);
    ASSERT_TRUE(editor()->aboveTool());
    screen.press(UIKey::Code::escape);
    screen.wait(0.8);
    EXPECT_FALSE(editor()->aboveTool());
    EXPECT_TRUE(screen.shows("Gradients"));
    screen.press(UIKey::Code::escape);
    screen.wait(0.8);
    EXPECT_FALSE(screen.shows("Gradients"));
}
