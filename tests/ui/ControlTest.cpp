/*
 * Sends fingers and keys through a ScreenDriver to buttons, menus, scroll views and a text view,
 * then compares what they logged, or which view holds the keys, with the expected course. Fingers
 * find a button by its title, which addButton sets, and keepLog turns the events of a control into
 * a list of words. Many tests press a key and read the accessibility label of the window's first
 * responder; a step starts where the one before left the focus, so the order of the steps in a
 * table matters. The tests of labels and of button states need no screen and measure the views
 * directly.
 */
#include "platform/foundation/HeldKey.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/ReadTogether.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIStackView.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/UITextView.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

namespace {

using namespace UIControlEvents;

// The parent keeps the button among its subviews, so callers may drop the returned Ref. The title
// is what taps look for and what the keyboard tests read back as the accessibility label.
Ref<UIButton> addButton(UIView& parent, const CGRect& frame, const QString& title = u"Go"_s) {
    const auto button = make<UIButton>(frame);
    button->setTitle(title);
    parent.addSubview(button);
    return button;
}

// Writes down every event but the movements.
void keepLog(UIControl& control, QStringList& log) {
    // Each event gets a closure of its own, since a closure is not told which event has run it.
    // The log is held by reference and must be there as long as the control may send.
    const std::pair<unsigned, const char*> events[] = {
        {touchDown, "down"},          {touchDragEnter, "enter"},      {touchDragExit, "exit"},
        {touchUpInside, "up inside"}, {touchUpOutside, "up outside"}, {touchCancel, "cancel"},
        {valueChanged, "value"}};
    for (const auto& [event, name] : events)
        control.on(event, [&log, text = QString::fromLatin1(name)] { log.append(text); });
}

} // namespace

TEST(ControlTest, aFingerOnAButtonBecomesEvents) {
    ScreenDriver screen;
    QStringList log;
    const auto button = addButton(screen.window(), {100, 100, 100, 44});
    keepLog(*button, log);

    screen.tap("Go");
    EXPECT_EQ(log, QStringList({"down", "up inside"}));

    log.clear();
    screen.touchDown("Go");
    EXPECT_TRUE(button->isHighlighted());
    // The button ends at y 144, so 200 lies 56 points below it, far enough to count as outside,
    // and 120 is inside again. Crossing the border gives one exit or enter, and a finger lifted
    // outside ends with up outside instead of up inside.
    screen.moveTo({150, 200});
    EXPECT_FALSE(button->isHighlighted());
    screen.moveTo({150, 120});
    screen.moveTo({150, 200});
    screen.touchUp();
    EXPECT_EQ(log, QStringList({"down", "exit", "enter", "exit", "up outside"}));

    log.clear();
    // A disabled button sends nothing, not even the down.
    button->setEnabled(false);
    screen.tap("Go");
    EXPECT_TRUE(log.isEmpty());
}

TEST(ControlTest, fingersForWhichAWheelStandsPressNothing) {
    ScreenDriver screen;
    QStringList log;
    keepLog(*addButton(screen.window(), {20, 100, 300, 44}), log);

    // Such a finger does press the button at first, so the log has a down. Cancel must end it in
    // place of up inside, or zooming over a button would set it off.
    screen.pinch("Go", -3);
    EXPECT_EQ(log, QStringList({"down", "cancel"}));
    log.clear();
    // The middle button is let go without any movement, and even that must not count as a tap.
    screen.dragWithMiddleButton("Go", {});
    EXPECT_EQ(log, QStringList({"down", "cancel"}));
}

TEST(ControlTest, aScrollViewTakesTheFingerFromAButton) {
    ScreenDriver screen;
    const auto list = make<UIScrollView>(CGRect(0, 0, 390, 400));
    list->setContentSize({390, 2000});
    screen.window().addSubview(list);
    QStringList log;
    keepLog(*addButton(*list, {20, 100, 100, 44}), log);

    // The finger goes up by 60 points. The list takes it over, so the button hears cancel, and the
    // content moves along with the finger, which makes the offset positive.
    screen.drag("Go", {0, -60});
    EXPECT_EQ(log, QStringList({"down", "cancel"}));
    EXPECT_GT(list->contentOffset().y, 0);
}

TEST(ControlTest, oneClosureForEachMaskAndAnyNumberOfTargets) {
    class Target : public Object {
    public:
        void act() { ++count; }
        int count = 0;
    };
    const auto button = make<UIButton>();
    auto target = make<Target>();
    int first = 0, second = 0, all = 0, never = 0;
    button->addTarget(target.get(), &Target::act, touchDown | touchUpInside);
    // A mask has room for one closure: the second call takes the place of the first, whose counter
    // stays at 0.
    button->on(touchUpInside, [&] { ++first; }).on(touchUpInside, [&] { ++second; });
    button->on(allEvents, [&] { ++all; });
    // A closure for two events together is run by neither of them alone, though the target with
    // the same mask hears both. The one for allEvents hears both as well.
    button->on(touchDown | touchUpInside, [&] { ++never; });

    button->sendActions(touchDown);
    button->sendActions(touchUpInside);
    EXPECT_EQ(std::tuple(target->count, first, second, all, never), std::tuple(2, 0, 1, 2, 0));
    // The test lets go of its target while the button still has it registered. Sending must go on
    // working, and second rises from 1 to 2.
    target = nullptr;
    button->sendActions(touchUpInside);
    EXPECT_EQ(second, 2);
}

TEST(ControlTest, aTapOnAButtonIsNotATapOnWhatHoldsIt) {
    ScreenDriver screen;
    int taps = 0;
    const auto recognizer = make<UITapGestureRecognizer>();
    recognizer->addAction([&](UIGestureRecognizer&) { ++taps; });
    screen.window().addGestureRecognizer(recognizer);
    const auto button = addButton(screen.window(), {100, 100, 100, 44});
    // An enabled button keeps the tap from the recognizer of the window. Once it is disabled, the
    // same tap passes through to the window and the count becomes 1.
    screen.tap("Go");
    EXPECT_EQ(taps, 0);
    button->setEnabled(false);
    screen.tap("Go");
    EXPECT_EQ(taps, 1);
}

// A small picture is easy to hit, but never at the cost of its neighbour.
TEST(ControlTest, everyTargetHas44Points) {
    ScreenDriver screen;
    const auto heart = addButton(screen.window(), {100, 100, 20, 20});
    const auto cross = addButton(screen.window(), {124, 100, 20, 20});
    // A side of 20 points grows by 12 at either end to reach 44, so the heart takes x from 88 to
    // 132: 89 hits it and 87 falls to the window. The cross takes 112 to 156, which overlaps the
    // heart. There the real frame wins: 118 is within the heart's own 100 to 120, and 125 within
    // the cross's own 124 to 144.
    const std::pair<CGPoint, UIView*> cases[] = {{{89, 110}, heart.get()},  {{87, 110}, &screen.window()},
                                                 {{110, 131}, heart.get()}, {{118, 110}, heart.get()},
                                                 {{125, 110}, cross.get()}, {{155, 110}, cross.get()}};
    for (const auto& [point, expected] : cases)
        EXPECT_EQ(screen.window().hitTest(point).get(), expected) << point.x << ", " << point.y;
}

TEST(ControlTest, tabGoesThroughTheControlsInTheOrderOfReading) {
    ScreenDriver screen;
    const auto list = make<UIScrollView>(CGRect(0, 300, 390, 200));
    list->setContentSize({390, 1000});
    QStringList log;
    const auto add = [&](UIView& parent, const CGRect& frame, const char* title) {
        const auto button = addButton(parent, frame, QString::fromLatin1(title));
        // The closure belongs to the button, so it holds a bare pointer; a Ref in it would make
        // the button hold itself.
        button->on(touchUpInside, [&log, button = button.get()] { log.append(button->title()); });
        return button;
    };
    screen.window().addSubview(list);
    // It is added first but lies lowest, so the order of the subviews would give another result
    // than the order of reading.
    const auto last = add(*list, {20, 700, 100, 44}, "in the list");
    // This one spans y 100 to 144 and the next 110 to 140. They overlap in height and so make one
    // row, which is read from the left although the left one starts lower.
    add(screen.window(), {200, 100, 100, 44}, "right");
    add(screen.window(), {20, 110, 100, 30}, "left");
    add(screen.window(), {20, 200, 100, 44}, "off")->setEnabled(false);
    const auto covered = add(screen.window(), {20, 600, 100, 44}, "covered");
    // A plain view of the same frame lies on top, and tab must pass over a button that nobody can
    // see.
    screen.window().addSubview(make<UIView>(covered->frame()));

    for (int i = 0; i < 4; ++i) {
        screen.press(UIKey::Code::tab);
        screen.wait(0.5);
        // Enter and space press the focused button alike: enter at steps 0 and 2, space at 1 and
        // 3. Three buttons can be reached, so the fourth tab comes round to the left one again.
        if (i % 2) {
            screen.type(u" "_s);
        } else {
            screen.press(UIKey::Code::enter);
        }
    }
    EXPECT_EQ(log, QStringList({"left", "right", "in the list", "left"}));
    // The button ends at 744 in the content and the list shows 200 points, so it is fully visible
    // from an offset of 544 on. Focus has to scroll it into view.
    EXPECT_GT(list->contentOffset().y, 500);
    // With true, tab goes backwards, from the left button round to the one in the list.
    screen.press(UIKey::Code::tab, true);
    EXPECT_TRUE(last->isFirstResponder());
    // A tap on empty ground takes the focus away from the button.
    screen.tap({300, 800});
    EXPECT_EQ(screen.window().firstResponder(), nullptr);
}

TEST(ControlTest, onAnyGroundOneSeesWhereTheKeysAre) {
    ScreenDriver screen;
    for (const UIColor& ground : {UIColor::named(u"systemYellow"_s), UIColor::white(), UIColor::black()}) {
        const auto button = addButton(screen.window(), {100, 100, 200, 100}, {});
        button->setBackgroundColor(ground);
        // Clipping cuts off whatever the button would draw outside its bounds, and a white border
        // already lies along the edge. The mark of the focus has to stand out from both.
        button->setClipsToBounds(true);
        button->layer()->setBorderColor(UIColor::white());
        button->layer()->setBorderWidth(3);
        const QImage before = screen.picture(1);
        ASSERT_TRUE(button->becomeFirstResponder());
        const QImage after = screen.picture(1);
        int changed = 0;
        // At scale 1 a pixel is a point. The button spans x 100 to 300, and 10 points are left out
        // at either end. Of the 180 columns looked at, more than 170 must have a pixel in the top
        // 10 rows whose grey has changed by more than 60.
        for (int x = 110; x < 290; ++x) {
            bool differs = false;
            for (int y = 100; y < 110; ++y)
                differs |= std::abs(qGray(before.pixel(x, y)) - qGray(after.pixel(x, y))) > 60;
            changed += differs;
        }
        EXPECT_GT(changed, 170);
        // The next ground uses the same frame, so the old button has to go first.
        button->removeFromSuperview();
    }
}

// Shelves that scroll each by itself, as those of the templates.
TEST(ControlTest, arrowsLeadFromRowToRow) {
    ScreenDriver screen;
    for (int i = 0; i < 3; ++i) {
        const auto row = make<UIScrollView>(CGRect(0, 100 + 120 * i, 390, 100));
        row->setContentSize({1000, 100});
        screen.window().addSubview(row);
        for (int k = 0; k < 3; ++k)
            addButton(*row, {20.0 + 120 * k, 20, 100, 44}, u"%1 %2"_s.arg(i).arg(k));
    }
    using enum UIKey::Code;
    // Down goes to the button in the same column of the next shelf, from 0 1 to 1 1 and on to 2 1.
    // Below the last shelf there is nothing, so a further down leaves the focus where it is.
    for (const auto& [code, expected] :
         {std::pair(tab, "0 0"), {right, "0 1"}, {down, "1 1"}, {down, "2 1"}, {down, "2 1"}, {up, "1 1"}}) {
        screen.press(code);
        EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), expected);
    }
}

TEST(ControlTest, arrowsLeaveNoRowOutThatIsCentred) {
    ScreenDriver screen;
    // The outer rows share their middles, 110 and 190, while those of the row between are 60, 150
    // and 240. Straight below the first button, at 110, thus lies one of the third row, and the
    // nearest middle in the second is 40 points off to the side. Down must still stop there. The
    // titles give the row alone, so which button of a row is reached stays open.
    const std::vector<std::vector<double>> rows{{110, 190}, {60, 150, 240}, {110, 190}};
    for (std::size_t row = 0; row < rows.size(); ++row)
        for (const double middle : rows[row])
            addButton(screen.window(), {middle - 30, 100 + 40.0 * double(row), 60, 30}, QString::number(row));
    using enum UIKey::Code;
    for (const auto& [code, expected] : {std::pair(tab, "0"), {down, "1"}, {down, "2"}, {up, "1"}, {up, "0"}}) {
        screen.press(code);
        EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), expected);
    }
}

// A header, a panel of colours beside the page, and the tools below.
TEST(ControlTest, keysLeadThroughAPanelAsAWhole) {
    // A view that is also ReadTogether has its contents read to the end before the keys go on
    // beside it.
    struct Panel final : UIView, ReadTogether {
        using UIView::UIView;
    };
    ScreenDriver screen({1366, 768});
    addButton(screen.window(), {20, 10, 100, 44}, u"Back"_s);
    const auto panel = make<Panel>(CGRect(10, 60, 300, 600));
    // In the window, 0 to 2 span y 80 to 124 and 3 to 5 start at 380. The page button spans 100 to
    // 144 and so shares the upper row. Read row by row it would come between 2 and 3; with the
    // panel as a whole it follows 5.
    for (int i = 0; i < 6; ++i)
        addButton(*panel, {20.0 + 80 * (i % 3), 20.0 + 300 * (i / 3), 60, 44}, QString::number(i));
    addButton(screen.window(), {600, 100, 60, 44}, u"page"_s);
    const auto tool = addButton(screen.window(), {20, 700, 60, 44}, u"tool"_s);
    // The panel joins the window when the tool is first pressed, and the check keeps a later press
    // from adding it again.
    tool->on(touchUpInside, [&] {
        if (!panel->superview()) screen.window().addSubview(panel);
    });
    // Needs a key that leaves some view with the focus, as the responder is used without a check
    // for null.
    const auto reached = [&](UIKey::Code code) {
        screen.press(code);
        return as<UIView>(screen.window().firstResponder())->accessibilityLabel();
    };
    using enum UIKey::Code;
    for (const char* expected : {"Back", "page", "tool"})
        EXPECT_EQ(reached(tab), expected);
    screen.press(enter);
    EXPECT_EQ(reached(tab), "0") << "what Return has opened comes next";
    // Arrows move within the grid of three columns: down from 1 gives 4, and right from 5 stays at
    // 5 instead of leaving for the page.
    for (const auto& [code, expected] :
         {std::pair(UIKey::Code::right, "1"), {down, "4"}, {right, "5"}, {right, "5"}, {up, "2"}, {left, "1"}})
        EXPECT_EQ(reached(code), expected);
    for (const char* expected : {"2", "3", "4", "5", "page", "tool", "Back", "0"})
        EXPECT_EQ(reached(tab), expected);
}

// It would begin again what it has just done.
TEST(ControlTest, aButtonThatHasHiddenHearsNoKeys) {
    using enum UIKey::Code;
    struct Page final : UIViewController {
        bool keyPressed(const UIKey& key) override {
            // Tab is passed on so that it can still move the focus. Any other key is counted, and
            // the count, being above zero, converts to true, which reports the key as handled.
            return key.code == tab ? UIViewController::keyPressed(key) : ++keys;
        }
        int keys = 0;
    };
    ScreenDriver screen;
    const auto page = make<Page>();
    screen.window().setRootViewController(page);
    const auto group = make<UIView>(CGRect(0, 0, 390, 100));
    page->view()->addSubview(group);
    int begun = 0;
    // The action hides the group that holds the button, so the button goes out of sight while it
    // still has the focus.
    addButton(*group, {20, 20, 100, 44})->on(touchUpInside, [&] {
        ++begun;
        group->setHidden(true);
    });
    addButton(*page->view(), {20, 120, 100, 44}, u"result"_s);
    // Tab reaches the button and the first enter runs it. The second enter and the space find it
    // hidden and go to the page, which makes begun 1 and keys 2.
    for (const auto code : {tab, enter, enter})
        screen.press(code);
    screen.type(u" "_s);
    EXPECT_EQ(begun, 1);
    EXPECT_EQ(page->keys, 2) << "they are for the screen";
    screen.press(tab);
    EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), u"result");
}

// Tiles, and cards below them that scroll away under a cross.
TEST(ControlTest, upAndDownLeadThroughAllOfAPanel) {
    struct Panel final : UIView {
        using UIView::UIView;
        // The panel tries moveUpOrDown first and hands on to UIView whatever that does not take.
        bool keyPressed(const UIKey& key) override { return moveUpOrDown(*this, key) || UIView::keyPressed(key); }
    };
    struct Other final : UIButton {
        using UIButton::UIButton;
    };
    using enum UIKey::Code;
    ScreenDriver screen;
    const auto panel = make<Panel>(CGRect(0, 100, 390, 300));
    screen.window().addSubview(panel);
    for (int i = 0; i < 3; ++i)
        addButton(*panel, {20.0 + 120 * i, 20, 100, 44}, u"tile %1"_s.arg(i));
    // The list shows 220 points of 420. Cards 0 and 1 fit, card 2 ends at 310 and card 3 at 410,
    // so the way down has to scroll.
    const auto cards = make<UIScrollView>(CGRect(0, 80, 390, 220));
    cards->setContentSize({390, 420});
    panel->addSubview(cards);
    const auto first = make<Other>(CGRect(20, 10, 350, 80));
    first->setTitle(u"card 0"_s);
    cards->addSubview(first);
    addButton(*cards, {20, 100, 350, 90}, u"card 1"_s);
    addButton(*cards, {20, 200, 350, 110}, u"card 2"_s);
    addButton(*cards, {20, 320, 350, 90}, u"card 3"_s);
    // The cross lies over the upper right corner of the list, between tiles and cards. Up and down
    // must not stop at it.
    addButton(*panel, {340, 80, 40, 20}, u"cross"_s);
    addButton(screen.window(), {20, 500, 350, 90}, u"page"_s);
    // Down at card 3 stays there, although the page button lies below the panel. Up from card 0
    // leads to tile 0, the first of its row, and not back to tile 1 from which the way down began.
    for (const auto& [code, expected] : {std::pair(tab, "tile 0"),
                                         {right, "tile 1"},
                                         {down, "card 0"},
                                         {down, "card 1"},
                                         {down, "card 2"},
                                         {down, "card 3"},
                                         {down, "card 3"},
                                         {up, "card 2"},
                                         {up, "card 1"},
                                         {up, "card 0"},
                                         {up, "tile 0"}}) {
        screen.press(code);
        EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), expected);
    }
}

TEST(ControlTest, whatIsOnlyDrawnAnewDoesNotCallTheKeys) {
    struct Panel final : UIView, ReadTogether {
        using UIView::UIView;
    };
    using enum UIKey::Code;
    ScreenDriver screen({1366, 768});
    const auto month = make<Panel>(CGRect(10, 60, 300, 600)), styles = make<Panel>(CGRect(400, 60, 300, 600));
    for (const auto& each : {month, styles})
        screen.window().addSubview(each);
    const auto draw = [&] {
        // Removing a view changes the list of subviews, so the loop runs over a copy.
        for (const auto& old : std::vector(month->subviews()))
            old->removeFromSuperview();
        addButton(*month, {20, 20, 60, 44}, u"day"_s);
    };
    draw();
    addButton(*styles, {20, 20, 60, 44}, u"plain"_s)->on(touchUpInside, draw);
    // This one redraws the month and also adds something new to its own panel. The next tab goes
    // to that new button, radius, and not to wide, which would have followed.
    addButton(*styles, {100, 20, 60, 44}, u"round"_s)->on(touchUpInside, [&] {
        draw();
        addButton(*styles, {20, 200, 60, 44}, u"radius"_s);
    });
    // Here the action asks for it: after expectEntry the next tab or right enters the month, even
    // though plain or nothing at all would come next by position.
    addButton(*styles, {180, 20, 60, 44}, u"wide"_s)->on(touchUpInside, [&] { expectEntry(*month); });
    // Pressing plain replaces the day in the other panel, yet the following tab goes on to round.
    // A redrawn panel alone must not draw the keys to it.
    for (const auto& [code, expected] : {std::pair(tab, "day"),
                                         {tab, "plain"},
                                         {enter, "plain"},
                                         {tab, "round"},
                                         {enter, "round"},
                                         {tab, "radius"},
                                         {up, "plain"},
                                         {tab, "round"},
                                         {tab, "wide"},
                                         {enter, "wide"},
                                         {tab, "day"},
                                         {tab, "plain"},
                                         {right, "round"},
                                         {right, "wide"},
                                         {enter, "wide"},
                                         {right, "day"}}) {
        screen.press(code);
        EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), expected);
    }
    // Letters that nobody hears change nothing of that.
    for (const auto code : {tab, right, right, enter})
        screen.press(code);
    screen.type(u"x"_s);
    screen.press(tab);
    EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), u"day"_s);
}

TEST(ControlTest, aScreenIsEnteredAtItsBeginningWhateverKeyCameBefore) {
    using enum UIKey::Code;
    ScreenDriver screen({800, 600});
    const auto first = make<UIViewController>(), next = make<UIViewController>();
    screen.window().setRootViewController(first);
    next->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    // The page button of the new screen lies exactly where the pressed button of the old one was.
    // Going on from that place would lead to page, while a new screen has to start with Back.
    constexpr CGRect place(600, 400, 60, 44);
    addButton(*next->view(), {10, 10, 60, 44}, u"Back"_s);
    addButton(*next->view(), place, u"page"_s);
    addButton(*first->view(), place, u"open"_s)->on(touchUpInside, [&] { first->present(next, true); });
    // Down comes between the opening and the tab, and the entry at the beginning must survive it.
    // The waits let the new screen arrive before the next key.
    for (const auto code : {tab, enter, down, tab}) {
        screen.press(code);
        screen.wait(1);
    }
    EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), u"Back");
}

TEST(ControlTest, theKeysGoOnWhereTheirButtonWasReplaced) {
    using enum UIKey::Code;
    ScreenDriver screen({800, 600});
    UIView& page = screen.window();
    for (int i = 0; i < 3; ++i)
        addButton(page, {10, 10.0 + 70 * i, 60, 44}, QString::number(i));
    const auto chosen = addButton(page, {10, 220, 60, 44}, u"style"_s);
    // The button removes itself inside its own action; the Ref held by the test keeps it alive
    // meanwhile. Its successor lies within the old frame but is added after the last button, so
    // the keys have to go by the place and not by the order of adding.
    chosen->on(touchUpInside, [&] {
        chosen->removeFromSuperview();
        addButton(page, {30, 225, 30, 30}, u"change it"_s);
    });
    addButton(page, {10, 290, 60, 44}, u"last"_s);
    for (const auto& [code, expected] : {std::pair(tab, "0"),
                                         {tab, "1"},
                                         {down, "2"},
                                         {down, "style"},
                                         {enter, ""},
                                         {tab, "change it"},
                                         {tab, "last"}}) {
        screen.press(code);
        // After enter the pressed button is gone and nobody has the focus. The pointer is then
        // null, and the empty QString equals the expected empty text.
        const auto reached = as<UIView>(screen.window().firstResponder());
        EXPECT_EQ(reached ? reached->accessibilityLabel() : QString(), expected);
    }
}

TEST(ControlTest, aHeldKeyOpensAndDeletesOnce) {
    struct Page final : UIView {
        using UIView::UIView;
        bool keyPressed(const UIKey& key) override {
            // A comparison adds 1 or 0, so this counts the presses of one key that get as far as
            // the page.
            deletions += key.code == UIKey::Code::deleteForward;
            return UIView::keyPressed(key);
        }
        int deletions = 0;
    };
    using enum UIKey::Code;
    ScreenDriver screen({800, 600});
    const auto page = make<Page>(screen.window().bounds());
    screen.window().addSubview(page);
    const auto text = make<UITextView>(CGRect(10, 100, 400, 200));
    page->addSubview(text);
    int presses = 0;
    addButton(*page, {10, 10, 100, 44}, u"New text"_s)->on(touchUpInside, [&] {
        ++presses;
        text->becomeFirstResponder();
    });
    // One real press, then three repeats, which count as held while the HeldKey lives. It ends
    // with the call, so the next key is a fresh press.
    const auto hold = [&](UIKey::Code code) {
        screen.press(code);
        const HeldKey held(true);
        for (int i = 0; i < 3; ++i)
            screen.press(code);
    };
    screen.press(tab);
    // The first press moves the focus to the text. The three repeats belong to the same press and
    // must neither run the action again nor put line breaks into the text.
    hold(enter);
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(text->text(), "") << "it was pressed before the text was there";
    // Pressed anew inside the text, the same key repeats as usual: one press and three repeats
    // give four line breaks, and holding backspace takes all four away.
    hold(enter);
    EXPECT_EQ(text->text(), "\n\n\n\n");
    hold(backspace);
    EXPECT_EQ(text->text(), "");
    screen.press(tab);
    // Tab has led out of the text, so the key reaches the page. Of its four presses one may
    // delete, or holding it would empty a whole list.
    hold(deleteForward);
    EXPECT_EQ(page->deletions, 1);
}

// Also where the last button is larger than the others. Above pictures to leaf through, its other end is too far away.
TEST(ControlTest, arrowsGoAlongABarUnlessTheyTurnPages) {
    struct Other final : UIButton {
        using UIButton::UIButton;
    };
    using enum UIKey::Code;
    ScreenDriver screen({1366, 768});
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    addButton(*root->view(), {10, 10, 44, 44}, u"Back"_s);
    const auto more = make<Other>(CGRect(1200, 10, 44, 44));
    more->setTitle(u"More"_s);
    root->view()->addSubview(more);
    // It is 50 points high and starts at 7, so its middle is at 32, the same as that of the 44
    // point buttons starting at 10.
    addButton(*root->view(), {1260, 7, 50, 50}, u"Share"_s);
    const auto expect = [&](std::initializer_list<std::pair<UIKey::Code, const char*>> way) {
        for (const auto& [code, expected] : way) {
            screen.press(code);
            EXPECT_EQ(as<UIView>(screen.window().firstResponder())->accessibilityLabel(), expected);
        }
    };
    expect({{tab, "Back"}, {right, "More"}, {right, "Share"}, {left, "More"}, {left, "Back"}});
    const auto pages = make<UIScrollView>(CGRect(0, 100, 1366, 600));
    // The content is wider than the view, so right and left have pages to turn from now on.
    pages->setContentSize({4000, 600});
    root->view()->addSubview(pages);
    // Back ends at 54 and More starts at 1200. Across such a gap the arrow now scrolls the pages
    // and the focus stays. From More to Share there are 16 points, and there the arrow still moves
    // the focus.
    expect({{right, "Back"}});
    EXPECT_GT(pages->contentOffset().x, 0);
    expect({{tab, "More"}, {right, "Share"}});
}

// What a state lacks comes from the normal one; shifts keep the middle where it is.
TEST(ButtonTest, showsWhatItsStateSays) {
    const auto button = make<UIButton>(CGRect(0, 0, 200, 44));
    button->setTitle(u"Play"_s);
    button->setTitle(u"Pause"_s, UIControlState::selected);
    button->setImage(UIImage::system(u"plus"_s));
    // Selected and highlighted together have no title of their own, so the one for selected is
    // shown. The image was set for the normal state alone and has to come from there.
    button->setSelected(true);
    button->setHighlighted(true);
    EXPECT_EQ(button->title(), u"Pause"_s);
    EXPECT_NE(button->imageView()->image(), nullptr);

    button->layoutIfNeeded();
    const double image = button->imageView()->frame().minX(), title = button->titleLabel()->frame().minX();
    const double width = button->intrinsicContentSize().width;
    // Opposite values at left and right shift a part without changing its width: the image goes 4
    // to the left and the title 4 to the right. The content insets make up for it by asking for 4
    // more on either side, 8 in all.
    button->setImageEdgeInsets({0, -4, 0, 4});
    button->setTitleEdgeInsets({0, 4, 0, -4});
    button->setContentEdgeInsets({0, 4, 0, 4});
    button->layoutIfNeeded();
    EXPECT_EQ(button->imageView()->frame().minX(), image - 4);
    EXPECT_EQ(button->titleLabel()->frame().minX(), title + 4);
    EXPECT_EQ(button->intrinsicContentSize().width, width + 8);
}

TEST(LabelTest, asksForWholePointsAndShrinksBeforeItIsCut) {
    const auto label = make<UILabel>();
    label->setText(u"Remove background from the picture"_s);
    const CGSize whole = label->intrinsicContentSize();
    EXPECT_EQ(whole.width, std::ceil(whole.width));
    label->setNumberOfLines(0);
    // The width the label asks for must hold the text in one line, or it would break in the very
    // size it wanted. At half that width it needs at least two lines.
    EXPECT_EQ(label->intrinsicHeight(whole.width), whole.height);
    EXPECT_GT(label->intrinsicHeight(whole.width / 2), 1.9 * whole.height);

    // A pinned label of several lines gets the height that its width needs.
    const auto page = make<UIView>(CGRect(0, 0, whole.width / 2 + 32, 500));
    page->addSubview(label);
    label->pin(Anchor::left, 16);
    label->pin(Anchor::right, -16);
    label->pin(Anchor::top, 8);
    page->layoutIfNeeded();
    EXPECT_EQ(label->frame().height(), label->intrinsicHeight(whole.width / 2));
}

TEST(ButtonTest, opensItsMenu) {
    ScreenDriver screen;
    const auto button = addButton(screen.window(), {100, 100, 100, 44}, u"Filter"_s);
    QStringList log;
    const auto choice = [&](const char* title) {
        const QString text = QString::fromLatin1(title);
        return make<UIAction>(text, nullptr, [&log, text] { log.append(text); });
    };
    button->on(UIControlEvents::touchUpInside, [&] { log.append("action"); });
    // With a menu set, a tap or performPrimaryAction opens it instead of sending touchUpInside.
    // That is why the log has no action until the menu is taken away.
    button->setMenu(make<UIMenu>(UIMenuElements{choice("New"), choice("Old")}));
    screen.tap("Filter");
    screen.wait(1);
    screen.tap("Old");
    screen.wait(1);
    button->performPrimaryAction();
    screen.wait(1);
    screen.tap("New");
    screen.wait(1);
    // By a key the first entry is marked.
    for (const auto code : {UIKey::Code::tab, UIKey::Code::enter, UIKey::Code::enter}) {
        screen.press(code);
        screen.wait(1);
    }
    button->setMenu(nullptr);
    button->performPrimaryAction();
    EXPECT_EQ(log, QStringList({"Old", "New", "New", "action"}));
}
