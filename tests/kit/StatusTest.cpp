/*
 * Tests the messages laid over the current screen, and the animation view that plays drawings. The
 * alerts take no parent: they attach themselves to the root controller, so the fixture sets one up
 * first and checks that nothing is left on it afterwards. Times are driven by ScreenDriver waits,
 * so frames and handlers can be checked at set moments.
 */
#include "OrvaneKit/KitResources.h"
#include "OrvaneKit/OrvaneProgressView.h"
#include "OrvaneKit/StatusAlerts.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class StatusTest : public testing::Test {
protected:
    StatusTest() {
        root->view()->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
        screen.window().setRootViewController(root);
        screen.wait(0.1);
    }
    // An alert may hang on as a child controller or as a view, so both have to be gone.
    bool isClear() { return root->children().empty() && root->view()->subviews().empty(); }

    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

TEST_F(StatusTest, aPanelGoesWhenItsDrawingHasRun) {
    DoneAlert::show(u"Saved"_s);
    screen.wait(1);
    screen.save("kit-status-done");
    EXPECT_TRUE(screen.shows("Saved"));
    screen.tap({195, 422});
    // A tap in the middle does not shorten this panel. It goes by itself, within two seconds of
    // being shown.
    EXPECT_FALSE(isClear());
    screen.wait(1);
    EXPECT_TRUE(isClear());

    DeleteAlert::show(u"[3] pages are gone"_s);
    screen.wait(1);
    screen.save("kit-status-deleted");
    // The square brackets are marks in the text and do not appear on screen.
    EXPECT_TRUE(screen.shows("3 pages are gone"));
    screen.wait(1.2);
    EXPECT_TRUE(isClear());
}

TEST_F(StatusTest, badNewsAlsoGoesAtATouch) {
    // The plus turns each lambda into a plain function pointer. Without it the two pairs would
    // have different types and could not share a list.
    for (const auto& [name, show] : {std::pair{"kit-status-error", +[] { ErrorAlertAnimation::show(); }},
                                     std::pair{"kit-status-no-internet", +[] { NoInternetAlert::show(); }}}) {
        show();
        screen.wait(1);
        screen.save(name);
        EXPECT_FALSE(isClear());
        screen.tap({195, 422});
        screen.wait(0.3);
        EXPECT_TRUE(isClear());
    }
}

TEST_F(StatusTest, workIsShownUntilItIsDone) {
    OrvaneProgressView::show(u"Making your video"_s);
    screen.wait(10);
    screen.save("kit-progress");
    OrvaneProgressView::show();
    // A second show without a title leaves the panel and its first title in place.
    EXPECT_TRUE(screen.shows("Making your video"));
    OrvaneProgressView::hide();
    screen.wait(0.4);
    EXPECT_TRUE(isClear());
}

namespace {

// Which of the frames are seen, ten times a second.
std::vector<int> frames(ScreenDriver& screen, const AnimationView& view, int count) {
    std::vector<int> seen;
    for (int i = 0; i < count; ++i) {
        // Read before the wait, so the first entry is the frame at time 0.
        seen.push_back(int(view.currentFrame()));
        screen.wait(0.1);
    }
    return seen;
}

} // namespace

TEST(AnimationTest, framesRunByTheClock) {
    ScreenDriver screen;
    const auto view = make<AnimationView>(SharedResource::noInternet());
    view->setFrame({0, 0, 200, 100});
    int ends = 0;
    // A run that finished adds 1 and one broken off adds 100, so a single sum tells both kinds
    // apart.
    const auto count = [&](bool finished) { ends += finished ? 1 : 100; };
    view->play({}, AnimationFrames{30, 47}, count);
    screen.wait(1);
    EXPECT_EQ(view->currentFrame(), 30) << "nobody sees it yet";
    screen.window().addSubview(view);
    const auto once = frames(screen, *view, 5);
    EXPECT_EQ(once.front(), 30);
    // Sixty frames a second: after 0.2 s, 30 + 12 = 42. The 17 frames to 47 are over before 0.3 s.
    EXPECT_NEAR(once[2], 42, 1);
    EXPECT_EQ(once.back(), 47);
    EXPECT_EQ(ends, 1);

    view->play({.count = 1, .thereAndBack = true}, AnimationFrames{0, 11}, count);
    const auto back = frames(screen, *view, 5);
    EXPECT_NEAR(back[1], 6, 1);
    // Frame 11 is reached after about 0.18 s, so at 0.2 s the drawing is just on its way back, and
    // at 0.4 s it rests at 0.
    EXPECT_GE(back[2], 10);
    EXPECT_NEAR(back[3], 5, 1);
    EXPECT_EQ(back[4], 0);
    EXPECT_EQ(ends, 2);

    view->play(AnimationLoop::endless(), {}, count);
    screen.wait(60);
    EXPECT_TRUE(view->isPlaying());
    view->stop();
    // Two finished runs and the endless one stopped by hand: 1 + 1 + 100.
    EXPECT_EQ(ends, 102);
}

TEST(AnimationTest, whoeverWaitsForAMissingFileGoesOn) {
    ScreenDriver screen;
    const auto view = make<AnimationView>(u"/nowhere.json"_s);
    screen.window().addSubview(view);
    bool isOver = false;
    // Endless play would normally never report an end. With no drawing to play, the handler still
    // hears true after about a second, so whoever waits is not stuck.
    view->play(AnimationLoop::endless(), {}, [&](bool finished) { isOver = finished; });
    screen.wait(0.9);
    EXPECT_FALSE(isOver);
    screen.wait(0.2);
    EXPECT_TRUE(isOver);
}
