/*
 * Tests three controls on a simulated screen: a number whose digits roll, a dial that is dragged
 * to a value, and a segmented control. Each test puts its control into the driver's window,
 * changes it by code or by touch and waits for animations before it looks at the result. Results
 * are read from reported values, sizes, labels or the picture itself.
 */
#include "OrvaneKit/AnimateNumberText.h"
#include "OrvaneKit/CoolSegmentedControl.h"
#include "OrvaneKit/RadioSliderView.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UILabel.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(NumberTextTest, itIsAsLongAsItsNumber) {
    ScreenDriver screen;
    const auto number = make<RollingNumberView>();
    number->setFrame({0, 100, 390, 80});
    screen.window().addSubview(number);
    screen.wait(0.1);
    // The width before any value is set serves as the width of one digit. The first case, 9,
    // confirms it, and the others must be exact multiples, so all digits are equally wide.
    const double digit = number->intrinsicContentSize().width;
    const struct {
        double value;
        const char* text;
        int digits;
    } cases[] = {{9, "9", 1}, {10, "10", 2}, {1236, "1236", 4}, {99.4, "99", 2}};
    // One view goes through all cases, so it has to grow from one digit to four and then shrink to
    // two. 99.4 is shown as a whole number, 99.
    for (const auto& [value, text, digits] : cases) {
        number->setValue(value);
        screen.wait(0.1);
        screen.save("kit-number-rolls");
        EXPECT_EQ(number->accessibilityLabel(), QLatin1String(text));
        EXPECT_NEAR(number->intrinsicContentSize().width, digit * digits, 0.01);
    }
    // A minus sign takes room, but less than a digit. The width is read without a wait, so it must
    // not depend on the rolling being over.
    number->setValue(-5);
    EXPECT_GT(number->intrinsicContentSize().width, digit);
    EXPECT_LT(number->intrinsicContentSize().width, digit * 2);
}

TEST(NumberTextTest, digitsRollToTheirPlace) {
    ScreenDriver screen;
    const auto number =
        make<RollingNumberView>([](double value) { return QString::number(value) + QLatin1String(" %"); });
    number->setFrame({0, 100, 390, 80});
    screen.window().addSubview(number);
    number->setValue(7);
    // The digits must have come to rest before they are compared.
    screen.wait(3);
    // This formatter ignores its value, so the view shows the final text from the start and never
    // rolls. It is the model for the picture of the first one.
    const auto other = make<RollingNumberView>([](double) { return u"7 %"_s; });
    other->setFrame({0, 300, 390, 80});
    screen.window().addSubview(other);
    const QImage picture = screen.picture(1);
    EXPECT_EQ(picture.copy(0, 100, 390, 80), picture.copy(0, 300, 390, 80));
}

TEST(NumberTextTest, declarativeScreensHaveItToo) {
    ScreenDriver screen;
    const auto model = make<AnimateTextViewModel>();
    screen.window().setRootViewController(make<UIHostingController>(AnimateTextView{model}));
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows(u"0"_s));
    // Only the model is changed; the view has to notice by itself.
    model->value = 42;
    screen.wait(0.1);
    screen.save("kit-number-declarative");
    EXPECT_TRUE(screen.shows(u"42"_s));
    // The number goes where %@ stands, and %% gives a single percent sign.
    const AnimateNumberTextFomatter percent(wholeNumberText, u"%@ %%"_s);
    EXPECT_EQ(percent.string(12.4), u"12 %"_s);
}

TEST(RadioSliderTest, itTellsStepsOfFive) {
    ScreenDriver screen;
    const auto dial = make<RadioSliderView>(CGRect(0, 300, 390, 180));
    std::vector<double> values;
    dial->setIntervalRange(0, 100);
    dial->setInitialPosition(RadioSliderView::InitialPosition::min);
    dial->onValueChange = [&](double value) { values.push_back(value); };
    screen.window().addSubview(dial);
    screen.wait(0.2);
    screen.save("kit-radio-slider");
    // What was reported while the dial was set up does not count, and neither do haptics recorded
    // before the drag.
    values.clear();
    forgetHaptics();
    // A tick is 17 points wide.
    screen.drag({195, 440}, {-17 * 11.0, 0}, 1);
    screen.wait(1);
    // Eleven ticks to the left lead from 0 to 11. Only 5 and 10 are multiples of five on that way,
    // while the haptics follow the single ticks.
    EXPECT_EQ(values, (std::vector<double>{5, 10}));
    EXPECT_GE(recordedHaptics().size(), 10u);

    // Positions set by code are reported too: the middle of 0 to 100 is 50.
    dial->setInitialPosition(RadioSliderView::InitialPosition::mid);
    screen.wait(0.2);
    EXPECT_EQ(values.back(), 50);
    dial->setInitialValue(85);
    screen.wait(1);
    EXPECT_EQ(values.back(), 85);
    screen.save("kit-radio-slider-85");
}

TEST(SegmentedControlTest, itChoosesAsSoonAsAFingerComesDown) {
    ScreenDriver screen;
    const auto control = make<CoolSegmentedControl>(CGRect(20, 100, 308, 40));
    control->setItems({u"One"_s, u"Two"_s, u"Three"_s});
    control->setPadding(4);
    int changes = 0;
    control->on(UIControlEvents::valueChanged, [&] { ++changes; });
    screen.window().addSubview(control);
    screen.wait(0.1);
    const CGRect middle = screen.find(u"Two"_s)->frame();
    // Four paddings of 4, two outside and two between, leave 308 - 16 = 292 points for three
    // segments. The second one starts after a padding, a segment and another padding, at about
    // 105.33.
    EXPECT_NEAR(middle.minX(), 4 + 292 / 3.0 + 4, 1e-6);
    EXPECT_NEAR(middle.width(), 292 / 3.0, 1e-6);

    screen.touchDown("Three");
    EXPECT_EQ(control->selectedIndex(), 2);
    EXPECT_EQ(changes, 1);
    // Lifting the finger adds no change. The second one comes from the tap that follows, although
    // Three is chosen already.
    screen.touchUp();
    screen.tap("Three");
    EXPECT_EQ(changes, 2);
    // On screen the first segment ends at about 121.33 and the second begins at about 125.33, so
    // 123.5 hits the gap.
    screen.tap({123.5, 120});
    EXPECT_EQ(changes, 2) << "between two segments";
    // A choice made by code is not reported.
    control->setSelectedIndex(0);
    EXPECT_EQ(changes, 2);
    screen.wait(0.6);
    screen.save("kit-segments");

    // The selection is left at index 2 while the items shrink to two, so it points at nothing
    // until index 1 is set.
    control->setSelectedIndex(2);
    control->setItems({u"circle"_s, u"square"_s});
    control->setSFIcons(true);
    screen.wait(0.6);
    EXPECT_TRUE(control->subviews().front()->isHidden()) << "there is no third item any more";
    control->setSelectedIndex(1);
    screen.wait(0.6);
    screen.save("kit-segments-symbols");
}
