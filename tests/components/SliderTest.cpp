/*
 * Moves both kinds of slider by finger, by key and from code, and checks the value, the events and
 * the haptic ticks that follow. One fixture template serves both: it puts the slider on a screen
 * and writes down each value at valueChanged in one list and at editingDidEnd in another.
 * Comparing the two lists shows whether a gesture was told of while it ran, at its end, or not at
 * all. Positions are worked out from the frame set there, 344 wide from x = 23.
 */
#include "PellamComponents/BigSlider.h"
#include "PellamComponents/SmallSlider.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

using Values = std::vector<double>;

// A slider on a screen, and what it tells.
template <class Slider>
class SliderTest : public testing::Test {
protected:
    SliderTest() {
        const auto root = make<UIViewController>();
        screen.window().setRootViewController(root);
        root->view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
        slider->setFrame({23, 100, 344, 84});
        root->view()->addSubview(slider);
        slider->on(UIControlEvents::valueChanged, [this] { moved.push_back(slider->value); });
        slider->on(UIControlEvents::editingDidEnd, [this] { chosen.push_back(slider->value); });
        screen.wait(0.1);
        // The record of haptics is not part of the fixture, so it is emptied here lest a test
        // count ticks from before it.
        forgetHaptics();
    }

    ScreenDriver screen;
    const Ref<Slider> slider = make<Slider>();
    Values moved, chosen;
};

using SmallSliderTest = SliderTest<SmallSlider>;
using BigSliderTest = SliderTest<BigSlider>;

// The height of the area that takes touches.
constexpr double smallY = 100 + 28, bigY = 100 + 21 + 8 + 27;

} // namespace

TEST_F(SmallSliderTest, thePartOfTheWayFollowsBeforeTheValueIsStored) {
    EXPECT_EQ(slider->currentPercent, 0.5);
    Values seen;
    const Token token = slider->currentPercent.sink([&](double percent) {
        seen.push_back(percent);
        seen.push_back(slider->value);
    });
    // Drops what the subscription itself may have delivered, so that only the changes below are
    // compared.
    seen.clear();
    slider->value = 1.5;
    slider->maxValue = 3.0;
    // Pairs of percent and stored value. Setting 1.5 in the range 0 to 1 tells 1.5, not held to 1,
    // while the value still reads 0.5. With the maximum at 3 the part is 1.5 / 3 = 0.5.
    EXPECT_EQ(seen, (Values{1.5, 0.5, 0.5, 1.5}));
    // Both bounds are now 3, and a range without length gives 0 instead of a division by zero.
    slider->minValue = 3.0;
    EXPECT_EQ(slider->currentPercent, 0);
    EXPECT_TRUE(moved.empty()) << "only fingers and keys are told of";
}

TEST_F(SmallSliderTest, aTapBringsTheThumbUnderTheFinger) {
    slider->minValue = 5.0;
    slider->maxValue = 120.0;
    // The frame reaches from 23 to 367, so 24 and 366 lie just inside its ends and 195 is its
    // middle: 5 + 115 / 2 = 62.5.
    for (const auto& [x, value] : {std::pair{24.0, 5.0}, std::pair{366.0, 120.0}, std::pair{195.0, 62.5}}) {
        moved.clear();
        chosen.clear();
        forgetHaptics();
        screen.tap({x, smallY});
        EXPECT_EQ(moved, Values{value});
        EXPECT_EQ(chosen, Values{value});
        EXPECT_EQ(recordedHaptics().size(), 1u);
    }
    screen.drag({195, smallY}, {80, 30});
    EXPECT_EQ(chosen.size(), 2u);
    // The thumb's way is 320 long, 24 less than the frame. 80 points to the right add 115 * 80 /
    // 320 = 28.75, and the 30 downwards add nothing.
    EXPECT_NEAR(slider->value, 62.5 + 115 * 80 / 320.0, 1e-9);
    slider->setEnabled(false);
    screen.tap({24, smallY});
    EXPECT_EQ(chosen.size(), 2u);
}

TEST_F(SmallSliderTest, keysMoveIt) {
    slider->becomeFirstResponder();
    screen.press(UIKey::Code::right);
    screen.press(UIKey::Code::end);
    screen.press(UIKey::Code::up);
    screen.press(UIKey::Code::home);
    // A key moves by a twentieth of the range. Up at the maximum changes nothing and is told all
    // the same.
    EXPECT_EQ(chosen, (Values{0.55, 1, 1, 0}));
    EXPECT_EQ(moved, chosen);
}

TEST_F(SmallSliderTest, escapeGivesBackTheValueFromBeforeTheDrag) {
    slider->value = 0.3;
    screen.touchDown({200, smallY});
    screen.moveTo({300, smallY});
    // With the thumb under the finger the value is about 0.83. Had it only moved along by the 100
    // points from 0.3, it would be 0.61.
    EXPECT_GT(slider->value, 0.7);
    screen.press(UIKey::Code::escape);
    screen.moveTo({100, smallY});
    screen.touchUp();
    EXPECT_EQ(slider->value, 0.3);
    EXPECT_EQ(moved.back(), 0.3);
    // One entry only: Escape ends the drag, and neither the later move nor lifting the finger
    // counts.
    EXPECT_EQ(chosen, Values{0.3});
}

TEST_F(BigSliderTest, itGrowsWhileItIsDragged) {
    slider->title = u"Size"_s;
    slider->valueDescription = [](double value) { return QString::number(std::round(value * 100)) + '%'; };
    // The 7.0 lies outside the range 0 to 1 and must do no harm.
    slider->additionalPoints = std::vector{0.5, 7.0};
    slider->value = 0.64;
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows("Size (64%)"));
    screen.save("slider-at-rest");
    screen.touchDown({243, bigY});
    screen.moveTo({200, bigY});
    screen.moveTo({160, bigY});
    screen.wait(0.1);
    screen.save("slider-grows");
    screen.wait(0.4);
    screen.save("slider-held");
    // A held thumb keeps 23 points from either end, so 160 gives (160 - 46) / 298 = 0.383. With
    // the 14 points of a thumb at rest it would be 39%.
    EXPECT_TRUE(screen.shows("38%"));
    EXPECT_FALSE(screen.shows("Size (38%)"));
    EXPECT_TRUE(chosen.empty());
    screen.touchUp();
    screen.wait(0.4);
    EXPECT_TRUE(screen.shows("Size (38%)"));
    EXPECT_EQ(chosen.size(), 1u);
    slider->isIgnored = true;
    screen.wait(0.1);
    screen.save("slider-ignored");
    slider->isIgnored = false;
    slider->setEnabled(false);
    screen.wait(0.1);
    screen.save("slider-disabled");
    screen.tap({100, bigY});
    EXPECT_EQ(chosen.size(), 1u);
}

TEST_F(BigSliderTest, theThumbSnapsInAtPointsAndEnds) {
    slider->minValue = 0.1;
    slider->maxValue = 5.0;
    slider->additionalPoints = std::vector{1.0};
    // Where a tap gives this value, if nothing attracts it.
    const auto place = [](double value) { return 23 + 14 + (value - 0.1) / 4.9 * (344 - 28); };
    // The point at 1.0 draws in 0.98 and 1.02 but not 0.97, so its pull ends between 0.02 and
    // 0.03, less than 2 points on the screen.
    for (const auto& [aim, value] : {std::pair{0.98, 1.0}, std::pair{1.02, 1.0}, std::pair{0.11, 0.1},
                                     std::pair{4.99, 5.0}, std::pair{3.0, 3.0}, std::pair{0.97, 0.97}}) {
        screen.tap({place(aim), bigY});
        EXPECT_NEAR(slider->value, value, 1e-9) << aim;
    }
    // One tick where it snaps in, and one at the end.
    slider->value = 3.0;
    forgetHaptics();
    screen.touchDown({place(2), bigY});
    screen.moveTo({place(1.6), bigY});
    // Where the grown thumb stands at 1.0. One point further is 4.9 / 298, about 0.016, still
    // within the pull, so the second move must not tick again.
    const double held = 23 + 23 + 0.9 / 4.9 * (344 - 46);
    screen.moveTo({held, bigY});
    screen.moveTo({held + 1, bigY});
    EXPECT_EQ(recordedHaptics().size(), 1u);
    screen.touchUp();
    EXPECT_EQ(recordedHaptics().size(), 2u);
}

TEST_F(BigSliderTest, itBearsToBeNarrowerThanItsThumb) {
    // The frame is narrower than the 28 points that a thumb at rest takes, which leaves its way a
    // negative length. The value must stay as it was.
    slider->setFrame({100, 100, 10, 84});
    screen.wait(0.1);
    screen.tap({105, bigY});
    EXPECT_EQ(slider->value, 0.5);
}

TEST_F(BigSliderTest, aTapOnTheNumberLeadsToWhereItIsTyped) {
    slider->title = u"Size"_s;
    slider->valueMultiplier = 100;
    slider->valueDescription = [](double value) { return QString::number(value * 100); };
    slider->quickValues = {0.1, 0.25, 0.5, 1};
    screen.wait(0.1);
    const CGRect title = screen.find(u"Size (50)"_s)->convertTo(nullptr, CGRect());
    // The title stands in the middle of a window 390 wide, so its right end mirrors its left one.
    // The empty rectangle above gives only the origin.
    const double right = 390 - title.minX();
    // The word before the number opens nothing.
    screen.tap({title.minX() + 10, 110});
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Cancel"));
    screen.tap({right - 14, 110});
    screen.wait(0.5);
    screen.save("number-input");
    screen.tap("25");
    screen.tap("OK");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Cancel"));
    EXPECT_EQ(slider->value, 0.25);
    EXPECT_EQ(moved, Values{0.25});
    EXPECT_EQ(chosen, Values{0.25}) << "screens that wait for the end hear of it, too";
}
