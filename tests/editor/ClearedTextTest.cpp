#include "Vantile/canvas/PreviewTextContainerView.h"
#include "Vantile/rendering/PreviewCalligraphyTextView.h"
#include "platform/foundation/UndoManager.h"
#include "tests/editor/EditorTest.h"

TEST_F(EditorTest, AClearedTextComesBack) {
    newProject();
    const auto clear = [&] {
        const auto& text = editor()->baseEditorView->focusedPreview->template_;
        screen.save("typing-done");
        screen.tap(Ref<UIView>(as<PreviewTextContainerView>(text)->textView()->clearButton));
    };
    beginText();
    screen.type("A whole poem");
    const auto words = [&] { return elements().front()->additionalInfo->currentText.get(); };
    clear();
    EXPECT_EQ(words(), "");
    screen.shortcut('z');
    EXPECT_EQ(words(), "A whole poem") << "while it is typed";
    clear();
    screen.tap("Done");
    EXPECT_TRUE(elements().empty());
    EXPECT_FALSE(screen.shows("Done"));
    screen.shortcut('z');
    ASSERT_EQ(elements().size(), 1U) << "and afterwards";
    EXPECT_EQ(words(), "A whole poem");
    screen.wait(0.3);
    screen.save("typing-cleared-and-back");
    screen.shortcut('y');
    EXPECT_TRUE(elements().empty());
    screen.shortcut('z');
    EXPECT_EQ(words(), "A whole poem");
    EXPECT_FALSE(editor()->baseEditorView->undoManager()->canUndo());
}
