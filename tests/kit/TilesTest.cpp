/*
 * Moves coloured tiles about on a ColorShelf, by a long press or through the interactive movement
 * calls, and compares the order of its groups with what was expected. The shelf also keeps a log
 * of what happened to it, which said() returns and empties, so each check sees only what came
 * after the one before. Waits matter throughout: a hold lifts a tile, a rest makes its neighbours
 * move, and a release needs time to settle.
 */
#include "tests/kit/ColorShelf.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class TilesTest : public testing::Test {
protected:
    TilesTest() {
        screen.window().addSubview(shelf);
        screen.wait(0.1);
    }
    CGPoint middleOf(const char* name) { return screen.placeOf(name); }
    // Cuts the common prefix out of the colour names, so that the expected orders stay short.
    QString colors(int group) { return shelf->groups[std::size_t(group)].colors.join(u' ').remove(u"system"_s); }
    // Leaves the finger down, so that a test can look at the shelf in between; the caller has to
    // call touchUp().
    void carry(const char* name, const char* to, double rest) {
        // Looked up before the touch, because the target itself may move once the tiles make room.
        const CGPoint target = middleOf(to);
        screen.touchDown(name);
        screen.wait(0.35);
        screen.moveTo(target - CGPoint{3, 3});
        screen.moveTo(target);
        screen.wait(rest);
    }

    ScreenDriver screen;
    const Ref<ColorShelf> shelf = make<ColorShelf>(CGRect(0, 0, 390, 844));
};

} // namespace

TEST_F(TilesTest, aHoldLiftsWhatCanBeMoved) {
    screen.save("kit-tiles");
    carry("Orange", "Brown", 0.1);
    // After a rest of only 0.1 seconds the neighbours are still in place, which makes this the
    // position to compare with.
    const double before = middleOf("Yellow").x;
    screen.wait(0.5);
    screen.save("kit-tiles-carried");
    EXPECT_NE(middleOf("Yellow").x, before) << "the others make room once it has stayed";
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(colors(0), "Red Yellow Pink Brown Orange Purple");
    EXPECT_EQ(shelf->said(), "1>4");

    // Dropped on the first tile, Pink ends up behind it at place 1, as that tile keeps its place.
    carry("Pink", "Red", 0.5);
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(colors(0), "Red Pink Yellow Brown Orange Purple") << "the first one stays";
    // Crosses into the other group and is inserted before the tile it was dropped on.
    carry("Purple", "Teal", 0.5);
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(colors(0), "Red Pink Yellow Brown Orange");
    EXPECT_EQ(colors(1), "Blue Purple Teal Mint Indigo Green");
    EXPECT_LT(middleOf("Purple").x, middleOf("Teal").x);
    carry("Red", "Brown", 0.5);
    screen.touchUp();
    // The log holds the two moves since it was last read. "5>1" gives only places within the
    // groups, and the attempt with Red adds nothing.
    EXPECT_EQ(shelf->said(), "2>1 5>1") << "it cannot be lifted";
}

TEST_F(TilesTest, anotherGestureCarriesAnItemToo) {
    ASSERT_TRUE(shelf->beginInteractiveMovementForItem(IndexPath(1)));
    // The first item refuses to be moved by this way too, not just by a hold.
    EXPECT_FALSE(shelf->beginInteractiveMovementForItem(IndexPath(0)));
    const auto to = [&](const char* name) { return shelf->convertFrom(nullptr, middleOf(name)); };
    shelf->updateInteractiveMovementTargetPosition(to("Pink"));
    // Cancelling leaves no entry in the log, whereas ending the same movement below changes the
    // order.
    shelf->cancelInteractiveMovement();
    screen.wait(0.5);
    EXPECT_EQ(shelf->said(), "");
    shelf->beginInteractiveMovementForItem(IndexPath(1));
    shelf->updateInteractiveMovementTargetPosition(to("Pink"));
    shelf->endInteractiveMovement();
    screen.wait(0.5);
    EXPECT_EQ(colors(0), "Red Yellow Pink Orange Brown Purple");
}

TEST_F(TilesTest, sectionsHaveViewsAroundThemThatServeAgain) {
    EXPECT_TRUE(screen.shows(u"Warm"_s));
    EXPECT_TRUE(screen.shows(u"5 colors"_s));
    EXPECT_LT(middleOf("Green").y, middleOf("5 colors").y);
    shelf->rotate();
    screen.wait(0.1);
    screen.save("kit-tiles-rotating");
    screen.wait(0.5);
    // After the rotation another section comes first, and the heading of the warm one still stands
    // above its tiles.
    EXPECT_LT(middleOf("Plain").y, middleOf("Warm").y);
    EXPECT_LT(middleOf("Warm").y, middleOf("Red").y);
    EXPECT_EQ(shelf->said(), "") << "they move and stay";
}

TEST_F(TilesTest, itemsGoToTheirPlacesInAnotherLayout) {
    const CGPoint before = middleOf("Red");
    shelf->turn();
    screen.wait(0.15);
    screen.save("kit-tiles-turning");
    screen.wait(0.5);
    screen.save("kit-tiles-row");
    EXPECT_EQ(shelf->cellForItem(IndexPath(0))->frame().size, CGSize(150, 220));
    EXPECT_NE(middleOf("Red").y, before.y);
    // Three items are reported gone on the way to the new layout, and the entry for the finished
    // turn comes last.
    EXPECT_EQ(shelf->said(), "gone:0 gone:1 gone:2 turned");
    screen.tap("C");
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows(u"Blue"_s));
    EXPECT_TRUE(screen.shows(u"Hold a color and drag it"_s));
}
