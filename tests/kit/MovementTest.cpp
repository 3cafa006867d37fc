/*
 * Tests movement in three parts: animations of a single view, a grid whose items are dragged to
 * new places, and a stack that a swipe leads back through. A ScreenDriver supplies the window, the
 * fingers and the waiting, so a test acts, waits a stated time and then reads the state.
 * Animations are read from the presentation layer in the middle of their run. The grid tests
 * compare the numbers held as data with the cells on screen, since a drag has to keep both in
 * step.
 */
#include "OrvaneKit/SwipeBackNavigation.h"
#include "OrvaneKit/ViewAnimations.h"
#include "tests/kit/NumberGrid.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

namespace {

class ViewAnimationsTest : public testing::Test {
protected:
    // The room has to be in the window before the first wait. Its size and the view's frame give
    // the distances expected below: 20 + 100 = 120 points to leave at the left, 800 - 700 = 100 at
    // the bottom.
    ViewAnimationsTest() {
        screen.window().addSubview(room);
        room->addSubview(view);
        screen.wait(0.1);
    }
    // As it looks now.
    CGPoint shift() {
        // The presentation layer holds the values of this moment, while the view's own transform
        // may already be the final one.
        const auto transform = view->layer()->presentation()->transform.affine();
        return {transform.tx, transform.ty};
    }
    double scale() { return view->layer()->presentation()->transform.affine().a; }

    ScreenDriver screen;
    const Ref<UIView> room = make<UIView>(CGRect(0, 0, 390, 800)), view = make<UIView>(CGRect(20, 700, 100, 50));
};

} // namespace

TEST_F(ViewAnimationsTest, onlyWhatIsClearFadesIn) {
    int ends = 0;
    const auto count = [&](bool) { ++ends; };
    view->setAlpha(0.5);
    // At alpha 0.5 the view is neither clear nor fully there, so both calls leave it alone and
    // their handlers stay silent. The nesting works because fadeOut returns the view.
    fadeIn(fadeOut(*view, {0.2, 0, count}), {0.2, 0, count});
    screen.wait(0.5);
    EXPECT_EQ(view->alpha(), 0.5);
    EXPECT_EQ(ends, 0);

    view->setAlpha(0);
    view->setHidden(true);
    fadeIn(*view, {0.2, 0.3, count});
    // Hidden ends at once, before the delay of 0.3. The opacity stays 0 at 0.25 s and is 1 at 0.55
    // s, after delay and duration, 0.5 s together.
    EXPECT_FALSE(view->isHidden());
    screen.wait(0.25);
    EXPECT_EQ(view->layer()->presentation()->opacity, 0);
    screen.wait(0.3);
    EXPECT_EQ(view->layer()->presentation()->opacity, 1);
    fadeOut(*view, {0.2, 0, count});
    screen.wait(0.3);
    EXPECT_EQ(view->alpha(), 0);
    // Fading out leaves the view clear but not hidden.
    EXPECT_FALSE(view->isHidden());
    EXPECT_EQ(ends, 2);
}

TEST_F(ViewAnimationsTest, viewsComeAndGoOverAnEdge) {
    using Edge = SimpleAnimationEdge;
    view->setAlpha(0);
    slideIn(*view, Edge::left, {1});
    // Read without a wait: the view has to stand outside from the very start, or it would flash up
    // in its place.
    EXPECT_EQ(shift(), CGPoint(-120, 0));
    screen.wait(1.1);
    EXPECT_TRUE(view->transform().isIdentity());
    EXPECT_EQ(view->alpha(), 1);
    slideOut(*view, Edge::bottom, {5, 0}, {0.3});
    screen.wait(0.4);
    // The extra offset is added to the way out: 0 + 5 across and 100 + 0 down.
    EXPECT_EQ(shift(), CGPoint(5, 100));

    // slideOut leaves its shift of (5, 100) behind, which would spoil the numbers of the next
    // animation.
    view->setTransform({});
    bounceOut(*view, Edge::bottom, {1});
    screen.wait(0.25);
    EXPECT_EQ(shift(), CGPoint(0, -20)) << "a run-up";
    screen.wait(0.8);
    EXPECT_EQ(shift(), CGPoint(0, 100));
    popIn(*view, 0.2, {1});
    EXPECT_EQ(scale(), 0.2);
    screen.wait(1.1);
    popOut(*view, 0.5, {1});
    screen.wait(0.35);
    // Before it shrinks the view first swells to 1.1, reached at 0.35 of the duration.
    EXPECT_DOUBLE_EQ(scale(), 1.1);
    screen.wait(0.8);
    EXPECT_EQ(view->alpha(), 0);
}

TEST_F(ViewAnimationsTest, shakingFadesAway) {
    view->setFrame({20, 100, 200, 100});
    const auto seen = [&] {
        std::vector<double> places;
        for (int i = 0; i < 8; ++i) {
            // Eight steps of 0.125 s cover the one second of the shake, so the last sample falls
            // on its end. Adding x and y gives the shift whichever axis moves.
            screen.wait(0.125);
            places.push_back(std::round((shift().x + shift().y) * 10) / 10);
        }
        return places;
    };
    shake(*view, SimpleAnimationEdge::right, 0.1, {1});
    const auto places = seen();
    // The first swing is 0.1 of the width of 200, so 20 points. Each later one turns round and
    // keeps about 0.85 of the one before: 20, -17, 14.5 and so on, then rest at 0.
    const std::vector<double> expected{20, -17, 14.5, -12.3, 10.4, -8.9, 7.5, 0};
    for (std::size_t i = 0; i < places.size(); ++i)
        EXPECT_NEAR(places[i], expected[i], 1.5) << i;
    // Without an edge the hop grows instead of moving: by 0.1 at 0.28 s, by half of that at 0.84
    // s, and it is over by 1.14 s.
    hop(*view, SimpleAnimationEdge::none, 0.2, {1});
    screen.wait(0.28);
    EXPECT_NEAR(scale(), 1.1, 0.01);
    screen.wait(0.56);
    EXPECT_NEAR(scale(), 1.05, 0.01);
    screen.wait(0.3);
    EXPECT_EQ(scale(), 1);
}

TEST(ReorderableLayoutTest, anItemIsTakenByALongPress) {
    ScreenDriver screen;
    const auto grid = make<NumberGrid>(6);
    grid->setFrame({0, 100, 390, 500});
    screen.window().addSubview(grid);
    screen.wait(0.1);
    const auto take = [&](const char* item) {
        screen.touchDown(item);
        // A finger has to rest this long before the item comes loose.
        screen.wait(0.5);
    };
    take("1");
    screen.moveTo({195, 200});
    screen.moveTo({330, 240});
    screen.wait(0.2);
    screen.save("kit-reordering");
    screen.wait(0.4);
    EXPECT_EQ(grid->numbers, (std::vector<int>{0, 2, 3, 4, 5, 1}));
    // The cell at the new place stays clear while the item is carried, and shows again once it has
    // landed.
    EXPECT_EQ(grid->list->cellForItem(IndexPath(5))->alpha(), 0);
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(grid->droppedAt, 5);
    EXPECT_EQ(grid->list->cellForItem(IndexPath(5))->alpha(), 1);
    EXPECT_EQ(screen.text(), "0\n2\n3\n4\n5\n1");

    // allowMove refuses the first item, so this drag carries nothing.
    take("0");
    screen.moveTo({330, 240});
    screen.wait(0.5);
    screen.touchUp();
    take("4");
    // This point lies over the first place, which canMove refuses as a target.
    screen.moveTo({60, 140});
    screen.wait(0.5);
    screen.touchUp();
    // Another finger drags while the item still lands.
    screen.drag({195, 240}, {0, 60}, 0.1);
    screen.wait(0.5);
    EXPECT_EQ(grid->numbers, (std::vector<int>{0, 2, 3, 4, 5, 1})) << "the first place is taken for good";

    // The program may end the drag before the finger does.
    take("4");
    // The finger is still down here, so its later release must not drop anything.
    as<JyReorderableLayout>(grid->list->collectionViewLayout())->cancelDrag();
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(grid->numbers, (std::vector<int>{0, 2, 3, 4, 5, 1}));
}

TEST(ReorderableLayoutTest, nearAnEdgeTheListScrolls) {
    ScreenDriver screen;
    const auto grid = make<NumberGrid>(90);
    grid->setFrame({0, 100, 390, 500});
    screen.window().addSubview(grid);
    screen.wait(0.1);
    screen.touchDown("4");
    screen.wait(0.5);
    screen.moveTo({195, 300});
    screen.wait(0.5);
    EXPECT_EQ(grid->list->contentOffset().y, 0);
    // Ten points above the lower edge of the grid, which ends at 600. Ten points for each of sixty
    // pictures a second make about 600 in one second.
    screen.moveTo({195, 590});
    screen.wait(1);
    EXPECT_NEAR(grid->list->contentOffset().y, 600, 60) << "ten points a picture";
    screen.touchUp();
    screen.wait(0.5);
    // Places changed while the list scrolled, so this holds only if each willMove was applied to
    // the numbers.
    EXPECT_EQ(grid->numbers[std::size_t(grid->droppedAt)], 4);
    EXPECT_GT(grid->droppedAt, 20);
}

TEST(SwipeBackNavigationTest, aDragAcrossTheScreenLeadsBack) {
    ScreenDriver screen;
    const auto first = make<UIViewController>(), second = make<UIViewController>();
    const auto stack = make<SwipeBackNavigation>(first);
    screen.window().setRootViewController(stack);
    const auto push = [&] {
        stack->pushViewController(second, true);
        screen.wait(0.6);
    };
    push();
    const auto isBack = [&] { return stack->topViewController() == first; };
    screen.drag({150, 400}, {150, 0}, 1);
    screen.wait(0.5);
    EXPECT_FALSE(isBack()) << "less than half the way";
    EXPECT_EQ(second->view()->frame().minX(), 0);
    // Mostly downwards, so not a way back.
    screen.drag({150, 400}, {40, 200}, 1);
    screen.wait(0.5);
    EXPECT_FALSE(isBack());
    screen.drag({50, 400}, {220, 0}, 1);
    screen.wait(0.5);
    EXPECT_TRUE(isBack());
    push();
    // The same controller is pushed a second time and must not gather a second recognizer.
    EXPECT_EQ(second->view()->gestureRecognizers().size(), 1u);
    // Shorter than the slow drag of 150 that failed: here the speed decides.
    screen.fling({150, 400}, {100, 0});
    screen.wait(0.5);
    EXPECT_TRUE(isBack());
    // Nothing lies below the first screen, so a long drag changes nothing.
    screen.drag({50, 400}, {300, 0});
    EXPECT_TRUE(isBack());
}
