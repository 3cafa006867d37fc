#include "tests/editor/EditorTest.h"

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

    screen.shortcut('z');
    EXPECT_EQ(color(), before);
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
    addPhoto("Full page", "tower.jpg");
    screen.wait(0.5);
    const Ref<EditorViewController> leaving = editor();
    screen.tap("Back");
    waitFor("the change of screens",
            [&] { return leaving->view()->layer()->animation(QStringLiteral("position")) || !editor(); });
    EXPECT_TRUE(leaving->project->currentModel->backgroundModel->realtimeImage);
    waitFor("the end", [&] { return !editor(); });
    waitFor("its pictures go", [&] { return !leaving->project->currentModel->backgroundModel->realtimeImage; });
}
