/*
 * Moves a ruler by touch, keys and wheel on a driven screen and checks its value and the events it
 * sends. The fixture's callbacks write the events into one list, in which a run of changes counts
 * as a single "move", so a whole gesture reads the same however many steps it took. Values set by
 * the tests themselves, with false as second argument, must stay out of that list.
 */
#include "PhotoEditorKit/RulerSlider.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

namespace {

class RulerTest : public testing::Test {
protected:
    RulerTest() {
        const auto root = make<UIViewController>();
        screen.window().setRootViewController(root);
        root->view()->setBackgroundColor(UIColor::black());
        ruler->setFrame({0, 400, 390, 40});
        root->view()->addSubview(ruler);
        ruler->configure(-100, 100, 0, 0);
        ruler->on(UIControlEvents::editingDidBegin, [this] { told.push_back("begin"); });
        ruler->on(UIControlEvents::valueChanged, [this] {
            // back() needs an entry, so "begin" has to arrive before the first change.
            if (told.back() != "move") told.push_back("move");
            // Keeps the peak, so that a value which went too far and came back would still be
            // noticed.
            furthest = std::max(furthest, ruler->value());
        });
        ruler->on(UIControlEvents::editingDidEnd, [this] { told.push_back("end"); });
        screen.wait(0.1);
        // Whatever was felt during the setup must not count in the test of the ticks.
        forgetHaptics();
    }

    ScreenDriver screen;
    const Ref<RulerSlider> ruler = make<RulerSlider>();
    std::vector<std::string> told;
    double furthest = -100;
};

const std::vector<std::string> wholeWay{"begin", "move", "end"};

} // namespace

TEST_F(RulerTest, twoPointsAreOneUnitAndItRestsAtWholeNumbers) {
    // 81 points to the left are 40.5 units at two points each, within the 37 to 41 allowed below.
    screen.drag(CGPoint{195, 420}, {-81, 0});
    screen.wait(1);
    EXPECT_NEAR(ruler->value(), 39, 2);
    EXPECT_EQ(ruler->value(), std::round(ruler->value()));
    EXPECT_EQ(told, wholeWay);
    screen.save("photo-ruler");
}

TEST_F(RulerTest, escapeLeadsBackToWhereTheDragBegan) {
    ruler->setValue(20, false);
    screen.touchDown(CGPoint{195, 420});
    screen.moveTo({150, 420});
    screen.moveTo({100, 420});
    EXPECT_GT(ruler->value(), 40);
    // Pressed while the finger is still down: the touchUp after it must neither move the value
    // again nor add a second "end".
    screen.press(UIKey::Code::escape);
    screen.touchUp();
    screen.wait(1);
    EXPECT_EQ(ruler->value(), 20);
    EXPECT_EQ(told, wholeWay);
}

TEST_F(RulerTest, tenthsAreReachedToo) {
    ruler->configure(-45, 45, 0, 1.26, RulerSlider::Precision::tenths);
    EXPECT_EQ(ruler->value(), 1.3);
    // The value falls from 1.3 to between 0.8 and 1.2. At two points to the unit it would have
    // lost 2.
    screen.drag(CGPoint{195, 420}, {4, 0});
    screen.wait(1);
    EXPECT_NEAR(ruler->value(), 1, 0.2);
    ruler->becomeFirstResponder();
    const double before = ruler->value();
    screen.press(UIKey::Code::right);
    EXPECT_NEAR(ruler->value(), before + 0.1, 1e-9);
    // With true, a key goes ten steps: 0.1 up and then 1.0 down leave 0.9 less than before.
    screen.press(UIKey::Code::left, true);
    EXPECT_NEAR(ruler->value(), before - 0.9, 1e-9);
    screen.press(UIKey::Code::end);
    EXPECT_EQ(ruler->value(), 45);
    screen.save("photo-ruler-tenths");
}

TEST_F(RulerTest, itGivesWayBeyondItsEndsButTheValueDoesNot) {
    ruler->configure(0, 100, 0, 90);
    // From 90, 280 points would lead 140 units on, far past the end at 100.
    screen.fling(CGPoint{300, 420}, {-280, 0});
    screen.wait(2);
    EXPECT_EQ(ruler->value(), 100);
    EXPECT_EQ(furthest, 100);
    EXPECT_EQ(told, wholeWay);
}

TEST_F(RulerTest, aDoubleTapLeadsBackAtOnce) {
    screen.doubleTap(CGPoint{100, 420});
    EXPECT_TRUE(told.empty());
    ruler->setValue(-30, false);
    screen.doubleTap(CGPoint{100, 420});
    // Asked before any wait, since the value has to be there at once, even if "end" comes later.
    EXPECT_EQ(ruler->value(), 0);
    screen.wait(1);
    EXPECT_EQ(told, wholeWay);

    ruler->setValue(-30, false);
    ruler->scrubbingEnabled = false;
    screen.doubleTap(CGPoint{100, 420});
    screen.drag(CGPoint{100, 420}, {80, 0});
    EXPECT_EQ(ruler->value(), -30);
}

TEST_F(RulerTest, keysAndWheelGoOnByOne) {
    ruler->becomeFirstResponder();
    screen.press(UIKey::Code::right);
    screen.press(UIKey::Code::right, true);
    EXPECT_EQ(ruler->value(), 11);
    screen.wheel(CGPoint{100, 420}, {0, -120});
    EXPECT_EQ(ruler->value(), 13);
    screen.wait(1);
    EXPECT_EQ(told, wholeWay) << "a burst of them is one change";
}

TEST_F(RulerTest, ticksCanBeFelt) {
    screen.touchDown(CGPoint{200, 420});
    // 105 points are about 52 units, so about ten ticks at one for every five units.
    for (double x = 199; x >= 95; --x)
        screen.moveTo({x, 420});
    EXPECT_NEAR(double(recordedHaptics().size()), ruler->value() / 5, 1);
    screen.touchUp();
}
