/*
 * Checks the controls that choose a value: switch, slider, segments, stepper and date picker. Each
 * test puts one control in a window, sends touches, keys or wheel turns through the screen driver,
 * and compares the control's value with the events it sent. Most count the events with
 * countChanges(). Taken together they hold one rule: an event follows a change a person makes,
 * while values set by the program and gestures that end where they began send none.
 */
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Locale.h"
#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UISegmentedControl.h"
#include "platform/ui/UISlider.h"
#include "platform/ui/UIStepper.h"
#include "platform/ui/UISwitch.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

namespace {

using namespace UIControlEvents;

// Counts what a person changes.
int& countChanges(UIControl& control, int& count) {
    // The closure keeps a reference, so the counter has to live for as long as the control may
    // send events.
    control.on(valueChanged, [&count] { ++count; });
    return count;
}

} // namespace

TEST(SwitchTest, aTapOrADragChangesIt) {
    ScreenDriver screen;
    const auto control = make<UISwitch>();
    // The frame is given no size, yet the touches below land: the switch brings its own extent.
    control->setFrame({100, 100, 0, 0});
    screen.window().addSubview(control);
    int changes = 0;
    countChanges(*control, changes);

    control->setOn(true);
    EXPECT_EQ(changes, 0);
    screen.tap(CGPoint{125, 115});
    EXPECT_FALSE(control->isOn());
    // The tap has turned it off; pulling the thumb 30 points to the right turns it on again, which
    // makes the second change.
    screen.drag(CGPoint{112, 115}, {30, 0});
    EXPECT_TRUE(control->isOn());
    EXPECT_EQ(changes, 2);
    // There and back again changes nothing.
    screen.touchDown(CGPoint{140, 115});
    screen.moveTo({110, 115});
    screen.moveTo({140, 115});
    screen.touchUp();
    EXPECT_TRUE(control->isOn());
    EXPECT_EQ(changes, 2);
}

TEST(SliderTest, followsTheFingerAndTellsWhenItIsLetGo) {
    ScreenDriver screen;
    // In a list that would like to scroll.
    const auto list = make<UIScrollView>(screen.window().bounds());
    // Such large contents give the list every reason to scroll, and yet its offset must still be
    // zero after all the touches on the slider.
    list->setContentSize({800, 2000});
    screen.window().addSubview(list);
    const auto slider = make<UISlider>(CGRect(50, 100, 224, 44));
    slider->setMaximumValue(100);
    slider->setValue(50);
    list->addSubview(slider);
    QStringList log;
    slider->on(valueChanged, [&] { log.append(QString::number(slider->value())); });
    slider->on(touchUpInside, [&] { log.append(u"chosen"_s); });

    // The thumb keeps its place under the finger that took hold of it.
    screen.touchDown(CGPoint{167, 122});
    // The slider is 224 wide but the thumb's centre travels only 200, from x 62 to 262, so a unit
    // takes two points. The finger took hold at 167, 5 points beside the centre at 162. Twenty
    // points to the right give 60, x 1000 is held at 100, and the way back to 187 gives 60 again.
    screen.moveTo({187, 122});
    screen.moveTo({1000, 122});
    screen.moveTo({187, 122});
    screen.touchUp();
    EXPECT_EQ(log, QStringList({"60", "100", "60", "chosen"}));
    // Elsewhere it comes to the finger.
    log.clear();
    // 82 lies 20 points past the thumb's first position at 62, which makes 10.
    screen.tap(CGPoint{82, 122});
    EXPECT_EQ(log, QStringList({"10", "chosen"}));
    log.clear();
    slider->becomeFirstResponder();
    // A key press changes the value and lets go in one: 5 units up from 10, followed by the
    // choice.
    screen.press(UIKey::Code::right);
    EXPECT_EQ(log, QStringList({"15", "chosen"}));
    EXPECT_EQ(list->contentOffset(), CGPoint());
    // A maximum below the current 15 pulls the value down to it.
    slider->setMaximumValue(12);
    EXPECT_EQ(slider->value(), 12);
}

TEST(SegmentedControlTest, oneOfSeveral) {
    ScreenDriver screen;
    const auto control = make<UISegmentedControl>(QStringList{"Left", "Right"});
    control->setFrame({50, 100, 300, 32});
    screen.window().addSubview(control);
    int changes = 0;
    countChanges(*control, changes);
    EXPECT_EQ(control->selectedSegmentIndex(), UISegmentedControl::noSegment);
    // The segments are now Left, Center and Right. The second tap on Center finds it chosen
    // already and is not counted.
    control->insertSegment(u"Center"_s, 1);
    screen.tap("Center");
    screen.tap("Center");
    EXPECT_EQ(control->selectedSegmentIndex(), 1);
    EXPECT_EQ(changes, 1);
    // A finger that leaves the control takes nothing.
    screen.drag("Left", {0, 200});
    EXPECT_EQ(control->selectedSegmentIndex(), 1);
    // Center moves from index 1 to 0 and stays chosen. This sends no event, or the count below
    // would be higher than 2.
    control->removeSegment(0);
    EXPECT_EQ(control->titleForSegment(control->selectedSegmentIndex()), u"Center"_s);
    control->becomeFirstResponder();
    // The first press goes from Center to Right; the second finds no further segment and is not
    // counted.
    screen.press(UIKey::Code::right);
    screen.press(UIKey::Code::right);
    EXPECT_EQ(control->selectedSegmentIndex(), 1);
    EXPECT_EQ(changes, 2);
    // Removing the chosen segment leaves nothing chosen; its neighbour does not take over.
    control->removeSegment(1);
    EXPECT_EQ(control->selectedSegmentIndex(), UISegmentedControl::noSegment);
}

TEST(StepperTest, goesOnWhileItIsHeld) {
    ScreenDriver screen;
    const auto stepper = make<UIStepper>();
    stepper->setFrame({100, 100, 94, 32});
    stepper->stepValue = 5;
    // The value is held within the limits, so it stands at 5 before any tap.
    stepper->setMinimumValue(5);
    stepper->setMaximumValue(20);
    screen.window().addSubview(stepper);
    EXPECT_EQ(stepper->value(), 5);
    screen.tap(CGPoint{170, 116});
    EXPECT_EQ(stepper->value(), 10);
    // A single tap gave one step. Held for 0.65 seconds, the button has to give at least two, from
    // 10 over 15 to the maximum of 20.
    screen.hold(CGPoint{170, 116}, 0.65);
    EXPECT_EQ(stepper->value(), 20);
    screen.wait(1);
    // The pauses on both sides of this tap show that repeating ends with the touch: a plus still
    // running would bring back 20, a minus still running would go below 15.
    screen.tap(CGPoint{120, 116});
    screen.wait(1);
    EXPECT_EQ(stepper->value(), 15);
}

TEST(DatePickerTest, wheelsTurnToADay) {
    // Comes first, so that the picker and the expected texts are made under the same locale.
    const LocaleOverride here(u"en_US"_s);
    ScreenDriver screen;
    const auto picker = make<UIDatePicker>(CGRect(0, 100, 390, 216));
    const Calendar calendar = Calendar::current();
    picker->setDate(calendar.date({.year = 2024, .month = 1, .day = 31}));
    screen.window().addSubview(picker);
    int changes = 0;
    countChanges(*picker, changes);
    const auto text = [&] { return dateText(picker->date(), DateStyle::Medium); };

    // The shorter month has no 31st.
    screen.tap("February");
    screen.wait(1);
    // 2024 is a leap year, so January 31 becomes February 29, and a year later February 28. The
    // corrected day is no change of its own: two turns make two events.
    EXPECT_EQ(text(), u"Feb 29, 2024"_s);
    screen.drag("2024", {0, -34});
    screen.wait(1);
    EXPECT_EQ(text(), u"Feb 28, 2025"_s);
    EXPECT_EQ(changes, 2);

    // Tab leads to the month wheel. Three presses with no pause in between must go from February
    // to May and not get lost in the running animation.
    for (const UIKey::Code key : {UIKey::Code::tab, UIKey::Code::down, UIKey::Code::down, UIKey::Code::down})
        screen.press(key);
    screen.wait(1);
    EXPECT_EQ(text(), u"May 28, 2025"_s) << "each press counts, also while the wheel turns";
    screen.wheel("May", {0, 60});
    screen.wait(1);
    EXPECT_EQ(text(), u"Jun 28, 2025"_s) << "a notch goes on by one";

    picker->setDatePickerMode(UIDatePicker::Mode::yearAndMonth);
    screen.wait(0.1);
    // Without a wheel for days the 28 is nowhere to be seen.
    EXPECT_FALSE(screen.shows(u"28"_s));
    screen.save("date-picker");
}

TEST(DatePickerTest, aShortTextOpensTheMonth) {
    const LocaleOverride here(u"en_US"_s);
    ScreenDriver screen;
    const auto controller = make<UIViewController>();
    screen.window().setRootViewController(controller);
    screen.window().setBackgroundColor(UIColor::black());
    const auto picker = make<UIDatePicker>();
    picker->setDatePickerMode(UIDatePicker::Mode::dateAndTime);
    picker->setPreferredDatePickerStyle(UIDatePicker::Style::compact);
    picker->setDate(Calendar::current().date({.year = 2025, .month = 12, .day = 28, .hour = 21, .minute = 30}));
    picker->sizeToFit();
    picker->setCenter({195, 300});
    controller->view()->addSubview(picker);
    int changes = 0;
    countChanges(*picker, changes);
    const auto text = [&] { return dateTimeText(picker->date(), DateStyle::Medium); };

    screen.tap("Dec 28, 2025");
    screen.wait(1);
    screen.save("date-panel");
    screen.tap("15");
    // A new day leaves the time at 21:30. The space before PM is a narrow no-break one, so the
    // expected text has to spell it out.
    EXPECT_EQ(text(), u"Dec 15, 2025, 9:30\u202fPM"_s);
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_FALSE(screen.shows(u"December 2025"_s));
    screen.tap("9:30 PM");
    screen.wait(1);
    // Turns the hour and leaves the 30 minutes alone.
    screen.tap("10 PM");
    screen.wait(1);
    EXPECT_EQ(text(), u"Dec 15, 2025, 10:30\u202fPM"_s);
    // One change for the day and one for the hour; opening and closing the panels count for
    // nothing.
    EXPECT_EQ(changes, 2);
}
