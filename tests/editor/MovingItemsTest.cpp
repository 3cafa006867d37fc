#include "platform/foundation/Localized.h"
#include "tests/editor/EditorTest.h"

namespace {

using Key = UIKey::Code;

} // namespace

class MovingItemsTest : public EditorTest {};

TEST_F(MovingItemsTest, aCornerCanBeDraggedBesideTheFonts) {
    newProject();
    addText("make a wish");
    endTyping();
    const auto text = elements().front();
    screen.tap("Font");
    screen.wait(0.8);
    const auto view = editor()->baseEditorView->focusedPreview->preview;
    const CGRect shown = view->convertTo(nullptr, view->bounds());
    const auto before = text->transform.get();
    screen.drag({shown.minX() + 4, shown.minY() + 4}, {60, 10});
    screen.wait(0.5);
    screen.save("canvas-corner-beside-panel");
    EXPECT_LT(text->transform->m11, before.m11 * 0.9);
    EXPECT_TRUE(editor()->presentedViewController()) << "the fonts stay";
    EXPECT_FALSE(screen.shows("Corners")) << "and so does the strip above them";
    const auto smaller = text->transform.get();
    screen.drag(placeOf(*text), {40, 40});
    EXPECT_EQ(text->transform.get(), smaller) << "the rest of the page is out of reach";
    screen.press(Key::escape);
    screen.wait(0.8);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(text->transform.get(), before);
}

TEST_F(MovingItemsTest, keysMoveOpenAndRemoveWhatIsSelected) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    ASSERT_EQ(elements().size(), 1);
    const auto boat = elements().front();
    const CGPoint start = placeOf(*boat);
    screen.press(Key::right);
    screen.press(Key::up, true);
    EXPECT_LT(distance(placeOf(*boat), (start + CGPoint{1, -10})), 0.01);
    screen.shortcut('z');
    EXPECT_LT(distance(placeOf(*boat), (start + CGPoint{1, 0})), 0.01) << "each press is a step";

    screen.press(Key::escape);
    EXPECT_FALSE(editor()->baseEditorView->focusedPreview->preview);
    screen.press(Key::deleteForward);
    EXPECT_EQ(elements().size(), 1) << "nothing is selected";
    screen.tap(placeOf(*boat));
    screen.press(Key::deleteForward);
    EXPECT_TRUE(elements().empty());
    screen.wait(0.4);
    screen.save("canvas-dust");
    const QImage dust = screen.picture();
    screen.wait(2);
    EXPECT_NE(screen.picture(), dust) << "it has blown away";
    screen.shortcut('z');
    EXPECT_EQ(elements().size(), 1);
}

TEST_F(MovingItemsTest, whatIsLockedStaysAsItIsEvenWhenItIsSelected) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto boat = elements().front();
    boat->additionalInfo->isLocked = true;
    screen.wait(0.3);
    const CGRect frame = boat->normFrame;
    screen.press(Key::right);
    screen.drag(placeOnPage(frame.minX(), frame.minY()) + CGPoint{3, 3}, {-40, -40});
    EXPECT_EQ(boat->normFrame, frame);
    EXPECT_EQ(boat->transform, CATransform3D());
    screen.press(Key::deleteForward);
    EXPECT_EQ(elements().size(), 1);
    screen.wait(0.3);
    EXPECT_TRUE(screen.shows(localized("viewer.tip_locked")));
}
