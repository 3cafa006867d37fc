#include "Vantile/items/Sticker.h"
#include "tests/editor/EditorTest.h"

class HistoryTest : public EditorTest {};

TEST_F(HistoryTest, whatIsTakenBackOnAnotherPageComesIntoSight) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto boat = elements().front();
    const CGRect place = boat->normFrame;
    const auto& current = editor()->project->currentPage;
    const auto tap = [&](const char* what, int pageAfterwards) {
        screen.tap(what);
        screen.wait(0.6);
        EXPECT_EQ(current, pageAfterwards) << what;
    };
    tap("Pages", 0);
    tap("Add page", 1);
    tap("Undo", 0);
    EXPECT_EQ(editor()->project->numberOfPages, 1);
    tap("Redo", 1);
    tap("1", 0);
    screen.drag(placeOf(*boat), {0, -100});
    screen.wait(0.5);
    ASSERT_NE(boat->normFrame, place);
    tap("2", 1);
    tap("Undo", 0);
    EXPECT_EQ(boat->normFrame, place);
    screen.save("history-other-page");
    tap("2", 1);
    tap("Redo", 0);
    EXPECT_NE(boat->normFrame, place);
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
