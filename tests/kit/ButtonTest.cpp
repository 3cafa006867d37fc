/*
 * Presses buttons and views on a simulated screen and checks how they answer: how far touches
 * reach, how much they fade and shrink, and which haptics they play. Haptics go into a record
 * shared by the whole program, so a test empties it with forgetHaptics() before the touches it
 * wants to judge.
 */
#include "OrvaneKit/BigAreaButton.h"
#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/HighlightButton.h"
#include "OrvaneKit/HighlightView.h"
#include "OrvaneKit/StyleObject.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIMenu.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ButtonTest, aBigAreaReachesBeyondTheEdges) {
    const auto button = make<BigAreaButton>();
    button->setFrame({100, 100, 44, 44});
    // Points are in the button's own coordinates, so -10 lies ten to the left of its edge. The
    // reach without insets ends somewhere between 10 and 15 on that side.
    EXPECT_TRUE(button->pointInside({-10, 50}));
    EXPECT_FALSE(button->pointInside({-15, 20}));
    style(button).hitInsets({10, 10, 10, 10});
    // Positive insets shrink the area: 10 on each side of 44 leaves 10 to 34, so (11, 33) is just
    // inside and x = 5 is not.
    EXPECT_TRUE(button->pointInside({11, 33}));
    EXPECT_FALSE(button->pointInside({5, 22}));
}

TEST(ButtonTest, aBigAreaButtonDimsIfAskedAndTellsOfTheEndOfItsMenu) {
    ScreenDriver screen;
    const auto dims = make<BigAreaButton>(true), stays = make<BigAreaButton>();
    double y = 100;
    for (const auto& button : {dims, stays}) {
        // y grows before it is used, so the buttons stand at 200 and 300. The touches at x = 95
        // land five points left of both.
        button->setFrame({100, y += 100, 44, 44});
        screen.window().addSubview(button);
    }
    screen.touchDown(CGPoint(95, 210));
    EXPECT_EQ(dims->alpha(), 0.5);
    screen.touchUp();
    EXPECT_EQ(dims->alpha(), 1);
    screen.touchDown(CGPoint(95, 310));
    EXPECT_EQ(stays->alpha(), 1);
    screen.touchUp();

    int ends = 0;
    dims->onContextMenuEnd = [&] { ++ends; };
    dims->setMenu(make<UIMenu>(UIMenuElements{make<UIAction>(u"Copy"_s, nullptr, [] {})}));
    screen.tap(Ref<UIView>(dims));
    screen.wait(0.5);
    // An open menu has not ended yet. The count goes up once an action is chosen and the menu has
    // closed.
    EXPECT_EQ(ends, 0);
    screen.tap("Copy");
    screen.wait(0.5);
    EXPECT_EQ(ends, 1);
}

TEST(ButtonTest, onlyATouchThatIsTakenAwayCanBeFelt) {
    ScreenDriver screen;
    const auto list = make<UIScrollView>(CGRect(0, 0, 390, 400));
    list->setContentSize({390, 2000});
    screen.window().addSubview(list);
    const auto button = make<HighlightButton>();
    button->setFrame({100, 100, 100, 44});
    list->addSubview(button);

    forgetHaptics();
    screen.touchDown(CGPoint(150, 120));
    // The button lies in a scroll view, which may hold a touch back for a moment before passing it
    // on.
    screen.wait(0.3);
    EXPECT_EQ(button->transform().a, 0.97);
    EXPECT_EQ(button->alpha(), 0.5);
    screen.touchUp();
    EXPECT_TRUE(recordedHaptics().empty());
    // The drag starts on the button, then the list takes the touch over to scroll. That cancels
    // the press, which plays the one haptic and restores size and alpha.
    screen.drag(CGPoint(150, 120), {0, -60});
    EXPECT_EQ(recordedHaptics(), std::vector{Haptic()});
    EXPECT_EQ(button->transform().a, 1);
    EXPECT_EQ(button->alpha(), 1);
}

TEST(ButtonTest, aViewShrinksByItsOwnMeasure) {
    ScreenDriver screen;
    const auto view = make<HighlightView>(false, 0.9);
    view->setFrame({100, 100, 100, 100});
    view->withVibro = true;
    screen.window().addSubview(view);
    forgetHaptics();
    screen.touchDown(CGPoint(150, 150));
    EXPECT_EQ(view->transform().a, 0.9);
    EXPECT_EQ(view->alpha(), 1);
    // Unlike the button in the list, the view with withVibro is felt as soon as the finger is
    // down.
    EXPECT_EQ(recordedHaptics().size(), 1u);
    screen.touchUp();
    EXPECT_TRUE(view->transform().isIdentity());
    // A tap is over before the view has given way, and is seen all the same.
    EXPECT_NEAR(view->layer()->presentation()->transform.affine().a, 0.9, 0.02);
}

TEST(ButtonTest, everyStyleOfTouchHasItsOwnFeel) {
    using Kind = Haptic::Kind;
    const std::pair<VibroStyle, Haptic> cases[] = {
        {VibroStyle::light, {Kind::impact, int(UIImpactFeedbackGenerator::Style::light)}},
        {VibroStyle::soft, {Kind::impact, int(UIImpactFeedbackGenerator::Style::soft)}},
        {VibroStyle::error, {Kind::notification, int(UINotificationFeedbackGenerator::FeedbackType::error)}},
        {VibroStyle::minimal, {Kind::selection}},
    };
    for (const auto& [style, felt] : cases) {
        // Without this the record would still hold the haptics of the styles before, and the
        // comparison with a single one would fail.
        forgetHaptics();
        Vibrate(style);
        EXPECT_EQ(recordedHaptics(), std::vector{felt});
    }
}
