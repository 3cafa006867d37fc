/*
 * Checks the closures that can be hung on scroll views, text fields, gestures, controls and
 * pickers. Calls to updateWithHandler on one object add up: a callback set again replaces the
 * earlier one, and the rest stay. clearClosureDelegates takes them away again. The tests mostly
 * drive real views with simulated touches and keys and compare a log of what was told.
 */
#include "OrvaneKit/ControlActions.h"
#include "OrvaneKit/GestureActions.h"
#include "OrvaneKit/GestureRecognizerDelegate.h"
#include "OrvaneKit/PickerViewDelegate.h"
#include "OrvaneKit/ScrollViewDelegate.h"
#include "OrvaneKit/TextFieldDelegate.h"
#include "platform/ui/UIBarButtonItem.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPickerView.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UISegmentedControl.h"
#include "platform/ui/UISlider.h"
#include "platform/ui/UISwitch.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/UITextField.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ClosuresTest, aScrollViewTellsWhatWasAskedLast) {
    ScreenDriver screen;
    const auto view = make<UIScrollView>(CGRect(0, 0, 390, 400));
    view->setContentSize({390, 4000});
    screen.window().addSubview(view);

    QStringList log;
    // The returned closure outlives this call, so it copies its text and refers just to log, which
    // lives as long as the test.
    const auto note = [&](const char* what) {
        return [&log, text = QString::fromLatin1(what)](UIScrollView&) { log.append(text); };
    };
    updateWithHandler(*view, [&](ScrollViewDelegate& on) {
        on.willBeginDragging = note("never");
        on.didEndDecelerating = note("rest");
        on.willBeginDecelerating = note("glide");
        on.didEndDragging = [&](UIScrollView&, bool glides) { log.append(glides ? "let go" : "put down"); };
    });
    // Replaces the closure that would log never, and leaves the other three from the first call in
    // place.
    updateWithHandler(*view, [&](ScrollViewDelegate& on) { on.willBeginDragging = note("begin"); });
    updateWithHandler(*view, [&](ScrollViewDelegate& on) {
        // The target is passed by reference, and writing to it moves the point where the glide
        // comes to rest. 500 is well within reach, as the content can scroll to 4000 - 400 = 3600.
        on.willEndDragging = [](UIScrollView&, CGPoint, CGPoint& target) { target.y = 500; };
    });
    screen.fling({100, 350}, {0, -200});
    screen.wait(5);
    EXPECT_EQ(log, QStringList({"begin", "let go", "glide", "rest"}));
    EXPECT_NEAR(view->contentOffset().y, 500, 0.5);

    log.clear();
    clearClosureDelegates(*view);
    // The view still scrolls, but has nobody left to tell.
    screen.drag({100, 350}, {0, -100});
    EXPECT_TRUE(log.isEmpty());
}

TEST(ClosuresTest, closuresMayRemoveThemselvesAndEndWithTheirView) {
    auto view = make<UIScrollView>(CGRect(0, 0, 100, 100));
    int calls = 0;
    updateWithHandler(*view, [&](ScrollViewDelegate& on) {
        // The closure removes itself and reads its captured text afterwards, so it has to be kept
        // alive until it returns.
        on.didScroll = [&calls, text = u"a text of its own"_s](UIScrollView& self) {
            clearClosureDelegates(self);
            calls += int(text.size());
        };
    });
    view->setContentOffset({0, 10});
    view->setContentOffset({0, 20});
    // The text has 17 letters and spaces, so 17 means one call; a second would make 34.
    EXPECT_EQ(calls, 17);

    Weak<Object> captured;
    {
        const auto object = make<Object>();
        captured = object;
        // From the end of this block the closure is the sole owner of the object.
        updateWithHandler(*view, [&](ScrollViewDelegate& on) { on.didScroll = [object](UIScrollView&) {}; });
    }
    EXPECT_FALSE(captured.isGone());
    view = nullptr;
    // The check comes after an update on another view, so the capture has to be released by then
    // and not necessarily at the moment its own view goes.
    updateWithHandler(*make<UIScrollView>(), [](ScrollViewDelegate&) {});
    EXPECT_TRUE(captured.isGone());
}

TEST(ClosuresTest, aTextFieldAsksInWholeTextsOrInRanges) {
    ScreenDriver screen;
    const auto field = make<UITextField>(CGRect(20, 100, 300, 44));
    field->setText(u"abc"_s);
    screen.window().addSubview(field);
    QStringList asked, told;
    // This form sees the whole text before and after the change. Texts under four letters pass:
    // abcd is refused, ab is accepted.
    shouldChangeText(*field, [&](const QString& current, const QString& proposed) {
        asked.append(current + QLatin1Char('>') + proposed);
        return proposed.size() < 4;
    });
    updateWithHandler(*field, [&](TextFieldDelegate& on) {
        on.shouldReturn = [] { return false; };
        on.didEndEditing = [&] { told.append(u"end"_s); };
    });
    onChange(*field, [&](const QString& text) { told.append(text); });
    onEditingBegan(*field, [&] { told.append(u"begin"_s); });

    field->becomeFirstResponder();
    // Puts the caret behind the c, so that d would be appended and backspace takes the c.
    field->setSelectedRange({3, 0});
    screen.type(u"d"_s);
    screen.press(UIKey::Code::backspace);
    // Both proposals start from abc, which shows that the refused d never got into the text.
    EXPECT_EQ(asked, QStringList({u"abc>abcd"_s, u"abc>ab"_s}));
    screen.press(UIKey::Code::enter);
    EXPECT_TRUE(field->isEditing());

    updateWithHandler(*field, [](TextFieldDelegate& on) {
        // Asks about the same change by its range and takes the place of the closure with whole
        // texts, so asked stays at two. The x goes in at 2, which is above 0, and is accepted.
        on.shouldChangeCharacters = [](NSRange range, const QString&) { return range.location > 0; };
    });
    screen.type(u"x"_s);
    field->resignFirstResponder();
    EXPECT_EQ(asked.size(), 2);
    // The refused d isn't told as a change. The end still arrives, since didEndEditing was set in
    // an earlier update and survives the later one.
    EXPECT_EQ(told, QStringList({u"begin"_s, u"ab"_s, u"abx"_s, u"end"_s}));
}

TEST(ClosuresTest, gesturesCallTheLatestClosure) {
    ScreenDriver screen;
    const auto picture = make<UIImageView>();
    picture->setFrame({0, 0, 200, 200});
    // A picture without interaction gets no touches. Adding a long press leaves it so, while
    // adding a tap turns interaction on, as the first tap below shows.
    picture->setUserInteractionEnabled(false);
    screen.window().addSubview(picture);

    QStringList log;
    addLongPressGesture(*picture, [&](UILongPressGestureRecognizer&) { log.append(u"hold"_s); });
    screen.hold({100, 100}, 1);
    EXPECT_TRUE(log.isEmpty());

    const auto tap = addTapGesture(*picture, [&](UITapGestureRecognizer&) { log.append(u"first"_s); });
    addTapGesture(*picture, [&](UITapGestureRecognizer&) { log.append(u"double"_s); }, 2);
    screen.tap(CGPoint(100, 100));
    // Replaces the closure of the recognizer, so the next tap logs second and not first as well.
    onGestureRecognized(*tap, [&](UIGestureRecognizer&) { log.append(u"second"_s); });
    // Without the pause the two taps would count as a double tap and set off the other recognizer.
    screen.wait(1);
    screen.tap(CGPoint(100, 100));
    EXPECT_EQ(log, QStringList({u"first"_s, u"second"_s}));

    updateWithHandler(*tap, [](GestureRecognizerDelegate& on) { on.shouldBegin = [] { return false; }; });
    screen.wait(1);
    screen.tap(CGPoint(100, 100));
    EXPECT_EQ(log.size(), 2);
    // This drops the delegate that forbade the tap, but not the closure for the tap itself, which
    // is called again.
    clearClosureDelegates(*tap);
    screen.wait(1);
    screen.tap(CGPoint(100, 100));
    EXPECT_EQ(log.size(), 3);
}

TEST(ClosuresTest, controlsTellTheirNewValue) {
    ScreenDriver screen;
    const auto onOff = make<UISwitch>();
    const auto slider = make<UISlider>(CGRect(20, 100, 200, 40));
    const auto segments = make<UISegmentedControl>(QStringList({u"Day"_s, u"Night"_s}));
    segments->setFrame({20, 200, 200, 40});
    // The three have different types, so the list has to name their common one.
    for (const Ref<UIView>& view : std::initializer_list<Ref<UIView>>{onOff, slider, segments})
        screen.window().addSubview(view);

    bool isOn = false;
    double value = 0;
    // -1 is no segment, so a call with the first index could be told from no call.
    int segment = -1, taps = 0;
    onChange(*onOff, [&](bool next) { isOn = next; });
    onChange(*slider, [&](double next) { value = next; });
    onChange(*segments, [&](int next) { segment = next; });
    screen.tap(Ref<UIView>(onOff));
    // 34 is 14 in from the left edge of the slider, where its thumb rests at the value 0.
    screen.drag(CGPoint(34, 120), {60, 0});
    screen.tap("Night");
    EXPECT_TRUE(isOn);
    EXPECT_GT(value, 0.1);
    EXPECT_EQ(value, slider->value());
    EXPECT_EQ(segment, 1);

    const auto item = make<UIBarButtonItem>(u"Back"_s, UIBarButtonItem::Style::plain, [&] { taps += 100; });
    item->onTap([&] { ++taps; });
    item->perform();
    // onTap replaces the closure from the constructor: both together would give 101.
    EXPECT_EQ(taps, 1);
}

TEST(ClosuresTest, aPickerIsFilledFromLists) {
    ScreenDriver screen;
    const auto picker = make<UIPickerView>(CGRect(0, 0, 390, 216));
    screen.window().addSubview(picker);
    QStringList chosen;
    // Each inner list is a column. The closure gets the text, the column and the row, so Blue
    // comes as 1 1.
    addStrings(*picker, {{u"One"_s, u"Two"_s}, {u"Red"_s, u"Blue"_s}},
               [&](const QString& text, int component, int row) {
                   chosen.append(u"%1 %2 %3"_s.arg(text).arg(component).arg(row));
               });
    screen.tap("Blue");
    screen.wait(1);
    EXPECT_EQ(chosen, QStringList(u"Blue 1 1"_s));

    // Replaces both columns by a single one and turns each number into its text when asked.
    addElements(*picker, std::vector<int>{7, 8, 9}, [](int number, int, int) { return QString::number(number); });
    // Gives the picker time to load its rows anew before the screen is read.
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows(u"8"_s));
    EXPECT_FALSE(screen.shows(u"Red"_s));
    clearClosureDelegates(*picker);
    screen.wait(0.1);
    EXPECT_EQ(screen.text(), QString());
}
