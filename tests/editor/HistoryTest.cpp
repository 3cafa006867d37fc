#include "Vantile/items/Sticker.h"
#include "tests/editor/EditorTest.h"

class HistoryTest : public EditorTest {};

TEST_F(HistoryTest, whatIsTakenBackOnAnotherPageComesIntoSight) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto boat = elements().front();
    const CGRect place = boat->normFrame;
    screen.drag(placeOf(*boat), {0, -150});
    screen.wait(0.5);
    ASSERT_NE(boat->normFrame, place);
    screen.tap("Pages");
    screen.wait(0.6);
    screen.tap("Add page");
    screen.wait(0.6);
    const auto& current = editor()->project->currentPage;
    ASSERT_EQ(current, 1);
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(boat->normFrame, place);
    EXPECT_EQ(current, 0);
    screen.save("history-other-page");

    screen.tap("2");
    screen.wait(0.6);
    ASSERT_EQ(current, 1);
    screen.tap("Redo");
    screen.wait(0.5);
    EXPECT_NE(boat->normFrame, place);
    EXPECT_EQ(current, 0);
}

TEST_F(HistoryTest, whatIsCopiedCanBePastedAtOnce) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    screen.shortcut('c');
    screen.shortcut('v');
    screen.wait(0.3);
    EXPECT_EQ(elements().size(), 2u);
    see("Copied");
    screen.shortcut('v');
    screen.wait(0.3);
    ASSERT_EQ(elements().size(), 3u);
    EXPECT_EQ(as<Sticker>(elements().back()->item.get())->image()->size(), CGSize(400, 300));
}
