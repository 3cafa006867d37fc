/*
 * Checks how screens come up over others and go away again: sheets, popovers, alerts, menus and
 * context menus. A simulated screen plays touches, keys and time, and the tests then compare
 * frames, focus and the order of calls. Delegates and controllers write to counters or logs that
 * are declared before the screen wherever controllers or views hold a reference to them, so that
 * they outlive it. Most waits let an animation finish; a few are cut short on purpose to see what
 * input does while a screen is still coming.
 */
#include "platform/ui/MenuView.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIContextMenuInteraction.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIPasteboard.h"
#include "platform/ui/UIPopoverPresentationController.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UISheetPresentationController.h"
#include "platform/ui/UITabBarController.h"
#include "platform/ui/UITextField.h"
#include "tests/support/ScreenDriver.h"
#include "tests/ui/LoggingController.h"

using namespace Qt::StringLiterals;

namespace {

using Detent = UISheetPresentationControllerDetent;
using Style = UIModalPresentationStyle;

// A tool of the editor: tells how high it is each time it is laid out.
class Tool : public UIViewController {
public:
    // Keeps a reference to the caller's list, which has to outlive the controller.
    explicit Tool(std::vector<double>& heights)
        : heights(heights) {}

    // Runs before the subviews are laid out, when the view already has its new height; the list
    // thus shows how often and in which order heights were applied.
    void viewWillLayoutSubviews() override { heights.push_back(view()->frame().height()); }

protected:
    void viewDidLoad() override { view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s)); }

private:
    std::vector<double>& heights;
};

// Stands for the program's say in closing: mayClose answers the question beforehand, closed counts
// what was reported afterwards. A test can so tell a refused attempt from one that was carried
// out.
class ClosingLog : public Object, public UIAdaptivePresentationControllerDelegate {
public:
    bool presentationControllerShouldDismiss(UIPresentationController&) override { return mayClose; }
    void presentationControllerDidDismiss(UIPresentationController&) override { ++closed; }

    bool mayClose = true;
    int closed = 0;
};

} // namespace

// Takes one sheet from 220 through 390 to its full 800, down to 20, back up and away. The window
// is 390 by 844, so a sheet of 220 begins at 624.
TEST(PresentationTest, aSheetFollowsTheDragAndTellsItsHeight) {
    std::vector<double> heights;
    ScreenDriver screen;
    const auto editor = make<UIViewController>();
    const auto behind = make<UIButton>(UIButtonConfiguration::quiet(), u"Canvas"_s);
    int taps = 0;
    behind->setFrame({100, 60, 120, 48});
    behind->on(UIControlEvents::touchUpInside, [&] { ++taps; });
    editor->view()->addSubview(behind);
    screen.window().setRootViewController(editor);

    const auto tool = make<Tool>(heights);
    const auto log = make<ClosingLog>();
    const auto sheet = tool->sheetPresentationController();
    const Detent low = Detent::custom(220), usual = Detent::custom(390);
    sheet->setDetents({low, usual, Detent::large()});
    sheet->setSelectedDetentIdentifier(low.identifier);
    // Up to 390 the screen behind stays bright and can be touched; above that it is dimmed and
    // blocked. The taps on Canvas test both sides of this limit.
    sheet->setLargestUndimmedDetentIdentifier(usual.identifier);
    sheet->setPrefersGrabberVisible(true);
    sheet->delegate = log;
    editor->present(tool, true);
    screen.wait(0.35);
    EXPECT_EQ(heights, std::vector<double>{220}) << "its contents are laid out once while it glides in";
    EXPECT_EQ(tool->view()->convertTo(nullptr, tool->view()->bounds()), CGRect(0, 624, 390, 220));
    screen.tap("Canvas");
    EXPECT_EQ(taps, 1);

    heights.clear();
    // The finger starts 16 below the sheet's top and pulls it from 220 to about 380. On release it
    // settles at the nearest stop, 390.
    screen.drag({195, 640}, {0, -160});
    screen.wait(0.35);
    EXPECT_EQ(sheet->selectedDetentIdentifier(), usual.identifier);
    EXPECT_GT(heights.size(), 10u) << "at each step";
    // The last entry is the height it settles at and is checked by itself; the ones before it must
    // not go down while the finger moves up.
    EXPECT_TRUE(std::is_sorted(heights.begin(), heights.end() - 1));
    EXPECT_EQ(heights.back(), 390);
    screen.tap("Canvas");
    EXPECT_EQ(taps, 2);

    // Here speed decides: 200 more would make 590, but the fling carries the sheet to the large
    // stop, 844 less 44 at the top.
    screen.fling({195, 470}, {0, -200});
    screen.wait(0.35);
    EXPECT_EQ(heights.back(), 800);
    // The point is the middle of the Canvas button, which was hit as long as the sheet was at 390
    // or below.
    EXPECT_NE(screen.window().hitTest({160, 84}), behind) << "now it is dark there";

    // A tool may need the canvas for a while.
    const auto before = sheet->selectedDetentIdentifier();
    const auto detents = sheet->detents();
    // The stops are replaced first and one of them is selected after that, as the identifier has
    // to belong to the current list. Putting things back keeps the same order.
    sheet->animateChanges([&] {
        sheet->setDetents({Detent::custom(20), Detent::large()});
        sheet->setSelectedDetentIdentifier(sheet->detents().front().identifier);
    });
    screen.wait(0.35);
    EXPECT_EQ(heights.back(), 20);
    sheet->animateChanges([&] {
        sheet->setDetents(detents);
        sheet->setSelectedDetentIdentifier(before);
    });
    screen.wait(0.35);
    EXPECT_EQ(heights.back(), 800);

    screen.fling({195, 60}, {0, 600});
    screen.wait(0.35);
    EXPECT_EQ(log->closed, 1);
    EXPECT_EQ(editor->presentedViewController(), nullptr);

    // The same controller can be shown again after it was closed. Its delegate hears of closing by
    // the user and not of dismiss called by the program, so the count stays at 1.
    editor->present(tool, true);
    screen.wait(0.35);
    editor->dismiss(true);
    screen.wait(0.35);
    EXPECT_EQ(log->closed, 1) << "the program knows what it does";
}

// Tools leave what is behind them in use, and one that needs little room lies at its foot. Everything else is a
// question or a list that closes soon.
TEST(PresentationTest, aSheetStandsWhereTheScreenHasRoom) {
    using Shape = UISheetPresentationController::Shape;
    // A tool sets a limit below which the screen behind is not dimmed; the other kind keeps the
    // sheet's defaults. A low tool differs from a tool by its height alone, 180 instead of 390.
    enum Kind { tool, lowTool, other };
    const struct {
        CGSize screen;
        Kind kind;
        Shape shape;
        // In window coordinates. A form is centred: 540 wide in 640 leaves 50 at the left. A panel
        // keeps 10 from the edges, so in a window of 768 it is 748 high. The bar of 600 in 1366
        // begins at 383 and stands on the lower edge, 768 less 180.
        CGRect frame;
        // What a panel takes from the screen behind it: its margin of 10 and its width, thus 400
        // for one of 390 and 310 for one of 300. The other shapes take nothing.
        double safeLeft;
    } cases[] = {
        {{390, 844}, tool, Shape::sheet, {0, 454, 390, 390}, 0},
        {{639, 844}, other, Shape::sheet, {0, 44, 639, 800}, 0},
        {{640, 844}, other, Shape::form, {50, 72, 540, 700}, 0},
        {{690, 844}, tool, Shape::sheet, {0, 454, 690, 390}, 0},
        {{1366, 768}, tool, Shape::panel, {10, 10, 390, 748}, 400},
        {{800, 900}, tool, Shape::panel, {10, 10, 300, 880}, 310},
        {{1366, 768}, lowTool, Shape::bar, {383, 588, 600, 180}, 0},
        {{1366, 500}, other, Shape::form, {413, 24, 540, 452}, 0},
    };
    ScreenDriver screen;
    for (const auto& each : cases) {
        // Each case opens in the narrow window and is resized afterwards, so the shape has to be
        // found anew while the sheet is open. Without this line a case would begin in the window
        // of the one before.
        screen.resize({390, 844});
        const auto behind = make<UIViewController>(), shown = make<UIViewController>();
        screen.window().setRootViewController(behind);
        const auto sheet = shown->sheetPresentationController();
        const Detent height = Detent::custom(each.kind == lowTool ? 180 : 390);
        if (each.kind != other) {
            sheet->setDetents({height});
            sheet->setLargestUndimmedDetentIdentifier(height.identifier);
        }
        // Whatever the window was when it opened.
        behind->present(shown, true);
        screen.wait(0.5);
        screen.resize(each.screen);
        screen.wait(0.1);
        EXPECT_EQ(sheet->shape(), each.shape) << each.screen.width;
        EXPECT_EQ(shown->view()->convertTo(nullptr, shown->view()->bounds()), each.frame) << each.screen.width;
        EXPECT_EQ(behind->view()->safeAreaInsets().left, each.safeLeft) << each.screen.width;
        shown->dismiss(true);
        screen.wait(0.5);
        // The room at the left has to be given back once the panel is gone.
        EXPECT_EQ(behind->view()->safeAreaInsets().left, 0) << each.screen.width;
    }
}

// Tries one way of closing after another against a sheet with a single stop, first with the
// delegate refusing, then with the controller itself refusing, and at last with nobody refusing.
TEST(PresentationTest, aSheetStaysWhereItIsWanted) {
    std::vector<double> heights;
    ScreenDriver screen;
    const auto editor = make<UIViewController>();
    screen.window().setRootViewController(editor);
    class Halfway : public Tool {
    public:
        using Tool::Tool;
        // Stops set as late as this still have to count for the first layout: the sheet opens at
        // 422, half of 844, even without animation.
        void viewWillAppear(bool) override { sheetPresentationController()->setDetents({Detent::medium()}); }
    };
    const auto tool = make<Halfway>(heights);
    const auto log = make<ClosingLog>();
    tool->sheetPresentationController()->delegate = log;
    // Reaches from 522 to 822 on the screen, as the sheet begins at 422. The drag from 600 starts
    // inside it, the flings from 440 above it.
    const auto list = make<UIScrollView>(CGRect(0, 100, 390, 300));
    list->setContentSize({390, 900});
    tool->view()->addSubview(list);
    editor->present(tool, false);
    EXPECT_EQ(heights.back(), 422);

    // Does the attempt, lets the sheet settle and tells whether it is still there at its old
    // height. A sheet that stayed open but moved to another height would fail as well.
    const auto isOpenAfter = [&](const std::function<void()>& attempt) {
        attempt();
        screen.wait(0.4);
        return editor->presentedViewController() != nullptr && heights.back() == 422;
    };
    EXPECT_TRUE(isOpenAfter([&] { screen.drag({195, 600}, {0, 200}); })) << "the list scrolls";
    log->mayClose = false;
    // Above the sheet, on the dimmed screen behind it.
    EXPECT_TRUE(isOpenAfter([&] { screen.tap({195, 100}); }));
    EXPECT_TRUE(isOpenAfter([&] { screen.fling({195, 440}, {0, 350}); }));
    log->mayClose = true;
    // Now the delegate would agree, so what holds the sheet open is this flag.
    tool->isModalInPresentation = true;
    EXPECT_TRUE(isOpenAfter([&] { screen.fling({195, 440}, {0, 350}); }));
    EXPECT_TRUE(isOpenAfter([&] { screen.press(UIKey::Code::escape); }));
    tool->isModalInPresentation = false;
    EXPECT_FALSE(isOpenAfter([&] { screen.press(UIKey::Code::escape); }));
    // The refused attempts have not been counted, while Escape counts as closing by the user.
    EXPECT_EQ(log->closed, 1);
}

// The source is a rectangle inside a scrolling view, so its place on the screen changes though the
// rectangle does not.
TEST(PresentationTest, aPopoverFollowsItsClip) {
    ScreenDriver screen;
    const auto editor = make<UIViewController>();
    screen.window().setRootViewController(editor);
    const auto timeline = make<UIScrollView>(CGRect(0, 600, 390, 80));
    timeline->setContentSize({2000, 80});
    timeline->setBackgroundColor(UIColor::named(u"toolbarItemBackgroundColor"_s));
    editor->view()->addSubview(timeline);
    const auto clip = make<UIView>(CGRect(180, 10, 120, 60));
    clip->setBackgroundColor(UIColor::named(u"systemTeal"_s));
    timeline->addSubview(clip);

    const auto picker = make<UIViewController>();
    picker->setModalPresentationStyle(Style::popover);
    picker->setPreferredContentSize({240, 272});
    const auto popover = picker->popoverPresentationController();
    const auto log = make<ClosingLog>();
    log->mayClose = false;
    popover->delegate = log;
    popover->setPermittedArrowDirections(UIPopoverArrowDirection::down);
    // Touches on the timeline go through to it while the popover is open; elsewhere outside they
    // try to close the popover.
    popover->passthroughViews = {timeline};
    popover->setSource(timeline, clip->frame());
    editor->present(picker, true);
    screen.wait(0.35);
    const auto place = [&] { return picker->view()->convertTo(nullptr, picker->view()->bounds()); };
    // The clip lies from 180 to 300 on the screen, with its middle at 240, so a popover of 240
    // begins at 120. It stands above the clip's top at 610, with 12 between them for the arrow.
    EXPECT_EQ(place(), CGRect(120, 610 - 12 - 272, 240, 272));
    screen.save("popover");

    screen.drag({300, 640}, {-100, 0});
    // The same rectangle is set again after scrolling by 100. The clip's middle is now at 140, and
    // the popover's left edge moves from 120 to 20.
    popover->setSourceRect(clip->frame());
    EXPECT_EQ(timeline->contentOffset().x, 100);
    EXPECT_EQ(place().minX(), 20);

    screen.tap({195, 100});
    screen.wait(0.35);
    EXPECT_EQ(editor->presentedViewController(), picker) << "its delegate says no";
    log->mayClose = true;
    screen.tap({195, 100});
    screen.wait(0.35);
    EXPECT_EQ(editor->presentedViewController(), nullptr);

    // Where there is room.
    popover->setPermittedArrowDirections(UIPopoverArrowDirection::any);
    popover->setSource(editor->view(), {300, 20, 44, 44});
    editor->present(picker, false);
    // Centred on 322, the popover would reach 442, beyond the window's 390; it is moved to end at
    // 382. Above the source there are just 20, so it goes below, at 20 + 44 + 12.
    EXPECT_EQ(place(), CGRect(142, 76, 240, 272));
}

// The first alert's answer opens a second alert, whose answer pushes a screen. Each handler
// expects its own alert to be gone already, since it wants to present or push at once.
TEST(PresentationTest, oneAnswerLeadsToTheNextQuestion) {
    QStringList log;
    ScreenDriver screen;
    const auto first = make<LoggingController>("first", log), second = make<LoggingController>("second", log);
    const auto stack = make<UINavigationController>(first);
    const auto tabs = make<UITabBarController>();
    tabs->setViewControllers({stack});
    screen.window().setRootViewController(tabs);

    using Action = UIAlertAction;
    // Made before the alert that leads to it, because that one's handler refers to it.
    const auto next = make<UIAlertController>(u"Really?"_s, QString(), UIAlertController::Style::alert);
    next->addAction(make<Action>(u"Go"_s, Action::Style::default_, [&](Action&) {
        EXPECT_EQ(tabs->presentedViewController(), nullptr);
        stack->pushViewController(second, true);
    }));
    const auto alert = make<UIAlertController>(u"Open the next screen?"_s, QString(), UIAlertController::Style::alert);
    alert->addAction(make<Action>(u"Stay"_s, Action::Style::cancel));
    alert->addAction(make<Action>(u"Open"_s, Action::Style::default_, [&](Action&) {
        EXPECT_EQ(tabs->presentedViewController(), nullptr) << "the next one finds the topmost screen";
        first->present(next, true);
    }));
    first->present(alert, true);
    screen.wait(0.35);
    // The alert was presented by the innermost controller, yet the outermost container, the tab
    // bar controller, holds it. The stack still names it as what is visible.
    EXPECT_EQ(tabs->presentedViewController(), alert);
    EXPECT_EQ(alert->presentingViewController(), tabs.get());
    EXPECT_EQ(stack->visibleViewController(), alert);
    screen.tap("Open");
    // Long enough for one alert to go and the next to come.
    screen.wait(0.7);
    EXPECT_EQ(tabs->presentedViewController(), next);
    screen.press(UIKey::Code::enter);
    // The second press comes while the alert is already closing and must not answer again; a
    // second push would show in the size of the stack below.
    screen.press(UIKey::Code::enter);
    screen.wait(0.7);
    EXPECT_TRUE(screen.shows("second"));
    EXPECT_EQ(stack->visibleViewController(), second);
    EXPECT_EQ(tabs->selectedViewController(), stack);
    EXPECT_EQ(stack->viewControllers().size(), 2u);
}

TEST(PresentationTest, whatTheAppPutsBesideItsScreensStaysAbove) {
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto toast = make<UIButton>(UIButtonConfiguration::quiet(), u"Saved"_s);
    toast->setFrame({8, 60, 374, 64});
    // Added to the window and not to the root's view, and before the page comes. The page covers
    // the whole window, so it has to be put in below this button for the tap to reach it.
    screen.window().addSubview(toast);
    const auto page = make<UIViewController>();
    page->setModalPresentationStyle(Style::fullScreen);
    root->present(page, true);
    screen.wait(0.35);
    screen.tap("Saved");
}

// First tries kinds of answers against Return and Escape, then moves the focus by keys.
TEST(PresentationTest, keysAnswerAnAlert) {
    using Action = UIAlertAction;
    struct Case {
        std::vector<Action::Style> actions;
        UIKey::Code key;
        // Index of the action expected to run, or -1 if none may. Return takes the plain answer
        // before the cancelling one and the first of two plain ones, and it avoids the destructive
        // one. Escape needs a cancelling answer and does nothing without it.
        int answer;
    };
    constexpr auto plain = Action::Style::default_, safe = Action::Style::cancel, danger = Action::Style::destructive;
    constexpr auto enter = UIKey::Code::enter, escape = UIKey::Code::escape;
    const Case cases[] = {
        {{safe, plain}, enter, 1}, {{safe, plain}, escape, 0}, {{danger, safe}, enter, 1},  {{safe}, enter, 0},
        {{plain}, escape, -1},     {{plain, plain}, enter, 0}, {{danger, safe}, escape, 1},
    };
    for (const Case& each : cases) {
        ScreenDriver screen;
        screen.window().setRootViewController(make<UIViewController>());
        int answer = -1;
        const auto alert = make<UIAlertController>(u"?"_s, QString(), UIAlertController::Style::alert);
        for (std::size_t i = 0; i < each.actions.size(); ++i) {
            // The index is copied into the handler, as the loop goes on before an answer is given;
            // the result is shared by reference.
            alert->addAction(
                make<Action>(QString::number(i), each.actions[i], [&answer, i](Action&) { answer = int(i); }));
        }
        screen.window().rootViewController()->present(alert, false);
        screen.press(each.key);
        screen.wait(0.4);
        // The message is the case's position in the table, found by subtracting the pointers.
        EXPECT_EQ(answer, each.answer) << &each - cases;
    }
    // Tab goes round within the alert.
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    const auto behind = make<UIButton>(UIButtonConfiguration::quiet(), u"Behind"_s);
    behind->setFrame({20, 20, 100, 48});
    root->view()->addSubview(behind);
    screen.window().setRootViewController(root);
    QStringList log;
    const auto alert = make<UIAlertController>(u"?"_s, QString(), UIAlertController::Style::alert);
    // The handler reads the title from the action it is given, because the loop's variables are
    // gone by the time it runs.
    for (const auto& [title, style] : {std::pair("Yes", plain), std::pair("No", safe)})
        alert->addAction(make<Action>(QLatin1String(title), style, [&](Action& action) { log.append(action.title); }));
    root->present(alert, false);
    // The three presses go No, Yes, No. If Behind were part of the round, they would end
    // elsewhere.
    for (int press = 0; press < 3; ++press)
        screen.press(UIKey::Code::tab);
    screen.press(enter);
    screen.wait(0.4);
    EXPECT_EQ(taken(log), "No");
    // Whoever has come by keys sees what Return would do, and goes on from there.
    behind->on(UIControlEvents::touchUpInside, [&] { root->present(alert, false); });
    // Each entry lists the keys pressed after the alert has opened and the answer that Return then
    // gives. With no key it is Yes; one step to the left or one Tab leads to No.
    for (const auto& [keys, answer] : std::vector<std::pair<std::vector<UIKey::Code>, const char*>>{
             {{}, "Yes"}, {{UIKey::Code::left}, "No"}, {{UIKey::Code::tab}, "No"}}) {
        screen.press(UIKey::Code::tab);
        // Return has to open the alert through this button, so without the focus here the rest
        // would mean nothing.
        ASSERT_TRUE(behind->isFirstResponder());
        screen.press(enter);
        // The text is found inside the button, so the test asks whether the focused view contains
        // it.
        EXPECT_TRUE(screen.find(u"Yes"_s)->isDescendantOf(*as<UIView>(screen.window().firstResponder())));
        for (const UIKey::Code key : keys)
            screen.press(key);
        screen.press(enter);
        screen.wait(0.4);
        EXPECT_EQ(taken(log), answer);
    }
}

// Follows the focus by the labels of the buttons, through a panel and back.
TEST(PresentationTest, theTabKeyEntersANewScreenAndComesBack) {
    ScreenDriver screen;
    const auto fill = [](UIViewController& controller, const QStringList& titles) {
        double y = 20;
        for (const QString& title : titles) {
            const auto button = make<UIButton>(UIButtonConfiguration::quiet(), title);
            // exchange hands out the old y while moving on by 60, so the buttons stand at 20, 80
            // and 140.
            button->setFrame({20, std::exchange(y, y + 60), 200, 48});
            controller.view()->addSubview(button);
        }
    };
    // Empty when nothing has the focus or when what has it is not a view.
    const auto focused = [&] {
        const auto view = as<UIView>(screen.window().firstResponder());
        return view ? view->accessibilityLabel() : QString();
    };
    const auto reached = [&] {
        screen.press(UIKey::Code::tab);
        return focused();
    };
    const auto root = make<UIViewController>(), panel = make<UIViewController>();
    fill(*root, {"Back", "Color", "Font"});
    fill(*panel, {"Red", "Blue"});
    screen.window().setRootViewController(root);
    EXPECT_EQ(reached(), "Back");
    EXPECT_EQ(reached(), "Color");
    // One can reach the screen behind as well.
    const auto sheet = panel->sheetPresentationController();
    sheet->setDetents({UISheetPresentationControllerDetent::custom(200)});
    // The root stays in use beside this sheet, but Tab must still go into the new panel first and
    // not on to Font.
    sheet->setLargestUndimmedDetentIdentifier(sheet->detents().back().identifier);
    root->present(panel, false);
    EXPECT_EQ(reached(), "Red");
    EXPECT_EQ(reached(), "Blue");
    panel->dismiss(false);
    EXPECT_EQ(focused(), "Color") << "Enter works there at once";
    EXPECT_EQ(reached(), "Font");
    screen.press(UIKey::Code::tab, true);

    // Hides the button the focus was on and then drops the focus. The next Tab has to find Font,
    // the one after that place, instead of starting over at Back.
    screen.find("Color")->setHidden(true);
    screen.window().endEditing();
    EXPECT_EQ(reached(), "Font") << "it goes on from where it was before that";

    root->present(panel, true);
    // Pressed right after present, before the animation is over. What follows merely reads the
    // focus, so this one press has to have moved it into the panel.
    screen.press(UIKey::Code::tab);
    screen.wait(0.5);
    EXPECT_EQ(focused(), "Blue") << "whoever knows the way need not wait for the screen";
}

// The message repeats one name 200 times and is far too long for the window. The answers have to
// stay within reach nevertheless.
TEST(PresentationTest, answersHaveRoomWhateverTheTexts) {
    using Action = UIAlertAction;
    ScreenDriver screen;
    screen.window().setRootViewController(make<UIViewController>());
    const QString fonts = u"Oranienbaum-Regular, "_s.repeated(200);
    const auto alert = make<UIAlertController>(u"Не хватает шрифтов"_s, fonts, UIAlertController::Style::alert);
    // Stays 0 if no handler runs; the two answers leave different numbers, so a tap on the wrong
    // button would show.
    int answer = 0;
    const QString add = u"Добавить шрифт из файла"_s, replace = u"Открыть с другим"_s;
    alert->addAction(make<Action>(replace, Action::Style::cancel, [&](Action&) { answer = 1; }));
    alert->addAction(make<Action>(add, Action::Style::default_, [&](Action&) { answer = 2; }));
    screen.window().rootViewController()->present(alert, true);
    screen.wait(0.35);
    screen.save("alert-long");
    // The cancelling answer was added first but has to stand below the other one.
    EXPECT_LT(screen.find(add)->convertTo(nullptr, CGPoint()).y, screen.find(replace)->convertTo(nullptr, CGPoint()).y);
    screen.tap(replace);
    screen.wait(0.35);
    EXPECT_EQ(answer, 1);
}

// A text field behind the alert has the focus beforehand, so keys that go astray would end up in
// it and be found at the end.
TEST(PresentationTest, aNameIsTypedIntoAnAlert) {
    using Action = UIAlertAction;
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto behind = make<UITextField>(CGRect(20, 20, 200, 44));
    root->view()->addSubview(behind);
    screen.tap({100, 40});
    QStringList log;
    // Opens an alert with a field that holds "Wind", runs the given typing after 0.1 seconds,
    // while the alert is still coming, and then waits for it to arrive.
    const auto ask = [&](const std::function<void()>& type) {
        const auto alert = make<UIAlertController>(u"New name"_s, QString(), UIAlertController::Style::alert);
        alert->addTextField([](UITextField& field) { field.setText(u"Wind"_s); });
        alert->addAction(make<Action>(u"Cancel"_s, Action::Style::cancel));
        // The list of fields is fetched while the action is made, so the field has to be added
        // before this line.
        alert->addAction(make<Action>(u"OK"_s, Action::Style::default_, [&log, fields = alert->textFields()](Action&) {
            log.append(fields[0]->text());
        }));
        root->present(alert, true);
        screen.wait(0.1);
        type();
        screen.wait(0.3);
    };
    const auto mark = [&] { screen.type(u"?"_s); };
    ask(mark);
    screen.type(u" and sea"_s);
    screen.press(UIKey::Code::enter);
    screen.wait(0.4);
    // The cursor starts behind the text that was set: "Wind" gets the question mark during the
    // animation and the rest after it.
    EXPECT_EQ(taken(log), "Wind? and sea") << "what is typed while it still comes is for it, too";
    UIPasteboard::general().setString("ow");
    // Pasting has to work as early as typing does: "Wind" and "ow" give "Window".
    ask([&] { screen.shortcut('v'); });
    screen.press(UIKey::Code::enter);
    screen.wait(0.4);
    EXPECT_EQ(taken(log), "Window");
    ask(mark);
    screen.press(UIKey::Code::escape);
    screen.wait(0.4);
    EXPECT_EQ(root->presentedViewController(), nullptr);
    // Escape takes Cancel, which has no handler, so nothing is written.
    EXPECT_EQ(taken(log), "");
    EXPECT_EQ(behind->text(), "") << "nobody types behind an alert";
}

// One menu is opened again and again and closed in a different way each time; the log shows
// whether it closed and what was chosen, in that order.
TEST(PresentationTest, aMenuOpensAndChooses) {
    QStringList log;
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    // The title is kept as a pointer, which is fine for the literals passed here.
    const auto choice = [&](const char* title) {
        return make<UIAction>(QLatin1String(title), nullptr, [&log, title] { log.append(QLatin1String(title)); });
    };
    // Counts how often the deferred element is asked. The entry is called First at the first
    // opening and Second from then on, which shows that it is built anew and not kept.
    int built = 0;
    const auto off = choice("Off"), round = choice("Round");
    off->isDisabled = true;
    const auto menu = make<UIMenu>(UIMenuElements{
        off, round, make<UIMenu>(u"Move to"_s, nullptr, UIMenuElements{choice("Home"), choice("Work")}),
        make<UIDeferredMenuElement>([&] { return UIMenuElements{choice(++built == 1 ? "First" : "Second")}; })});
    const auto open = [&] {
        MenuView::open(menu, *root->view(), {20, 100, 44, 44}, [&] { log.append("closed"); });
        screen.wait(0.25);
    };
    open();
    EXPECT_TRUE(screen.shows("First"));
    screen.tap("Off");
    // Not even "closed" is written: a tap on a disabled entry leaves the menu open.
    EXPECT_EQ(taken(log), "");
    screen.tap("Move to");
    screen.wait(0.25);
    screen.tap("Work");
    screen.wait(0.25);
    // The menu reports that it has closed before the chosen action runs.
    EXPECT_EQ(taken(log), "closed, Work");
    EXPECT_EQ(root->presentedViewController(), nullptr);
    EXPECT_FALSE(screen.shows("Round"));

    open();
    EXPECT_TRUE(screen.shows("Second"));
    // The first press skips the disabled Off and marks Round, the second marks Move to. The right
    // key opens its submenu, where Return takes Home.
    screen.press(UIKey::Code::down);
    screen.press(UIKey::Code::down);
    screen.press(UIKey::Code::right);
    screen.press(UIKey::Code::enter);
    screen.wait(0.25);
    EXPECT_EQ(taken(log), "closed, Home");
    open();
    screen.press(UIKey::Code::escape);
    // Read before the wait, so closing has to be reported at once and not after the animation.
    EXPECT_EQ(taken(log), "closed");
    screen.wait(0.25);
    open();
    screen.tap({300, 700});
    EXPECT_EQ(taken(log), "closed");
    screen.wait(0.25);
    const auto empty = make<UIMenu>(UIMenuElements{make<UIDeferredMenuElement>([] { return UIMenuElements(); })});
    // The deferred element yields nothing, and a menu without entries is not opened at all.
    EXPECT_EQ(MenuView::open(empty, *root->view(), {}), nullptr);
    // In another window, what it is about stands elsewhere.
    open();
    screen.resize({600, 844});
    screen.wait(0.25);
    EXPECT_EQ(taken(log), "closed");
    EXPECT_FALSE(screen.shows("Round"));
    // A screen may have taken long to come.
    open();
    // A new screen coming up closes the open menu, and nothing is chosen by that.
    root->present(make<UIViewController>(), true);
    screen.wait(0.5);
    EXPECT_EQ(taken(log), "closed");
    EXPECT_FALSE(screen.shows("Round"));
}

// Writes the calls to the delegate and the touches of the view into one log, because their order
// relative to each other is what counts.
TEST(PresentationTest, aContextMenuAsksInOrderAndEndsOtherGestures) {
    class Canvas : public Object, public UIContextMenuInteractionDelegate {
    public:
        explicit Canvas(QStringList& log)
            : log(log) {}
        Ref<UIContextMenuConfiguration> configurationForMenu(UIContextMenuInteraction&, CGPoint place) override {
            log.append(u"asked at %1 %2"_s.arg(place.x).arg(place.y));
            // No configuration means no menu: the delegate is asked, and no further call may
            // follow.
            if (place.y > 300) return nullptr;
            // Hands over a function that builds the menu, not the menu itself.
            return make<UIContextMenuConfiguration>([this] {
                return make<UIMenu>(
                    UIMenuElements{make<UIAction>(u"Copy"_s, nullptr, [this] { log.append("copied"); })});
            });
        }
        Ref<UITargetedPreview> previewForHighlightingMenu(UIContextMenuInteraction& interaction,
                                                          UIContextMenuConfiguration&) override {
            log.append("preview");
            const auto copy = make<UIView>(CGRect(0, 0, 80, 80));
            copy->setBackgroundColor(UIColor::white());
            // Places the white square of 80 with its middle at 200, 500, away from the finger. The
            // brightness of that pixel later shows that it is drawn there.
            return make<UITargetedPreview>(copy, interaction.view(), CGPoint{200, 500});
        }
        void willDisplayMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) override { log.append("opens"); }
        Ref<UITargetedPreview> previewForDismissingMenu(UIContextMenuInteraction&,
                                                        UIContextMenuConfiguration&) override {
            log.append("preview back");
            return nullptr;
        }
        void willEndMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) override { log.append("ends"); }

    private:
        QStringList& log;
    };
    // Stands for a view with gestures of its own and tells whether a touch ended by itself or was
    // taken from it.
    class Finger : public UIView {
    public:
        explicit Finger(QStringList& log)
            : UIView({0, 0, 390, 844})
            , log(log) {}
        void touchesBegan(const UITouches&, const UIEvent&) override { log.append("down"); }
        void touchesEnded(const UITouches&, const UIEvent&) override { log.append("up"); }
        void touchesCancelled(const UITouches&, const UIEvent&) override { log.append("taken away"); }

    private:
        QStringList& log;
    };
    QStringList log;
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto canvas = make<Canvas>(log);
    const auto view = make<Finger>(log);
    view->addInteraction(make<UIContextMenuInteraction>(canvas));
    root->view()->addSubview(view);

    screen.hold({50, 60}, 0.6);
    // The view loses its touch once the delegate has agreed to a menu, and before the preview is
    // asked for.
    EXPECT_EQ(taken(log), "down, asked at 50 60, taken away, preview, opens");
    EXPECT_GT(qGray(screen.picture(1).pixel(200, 500)), 250);
    screen.tap("Copy");
    // The action runs after the menu has ended, and there is no new "down", so the tap did not
    // reach the view below.
    EXPECT_EQ(taken(log), "preview back, ends, copied");
    screen.wait(0.3);
    screen.openMenu({20, 200});
    EXPECT_EQ(taken(log), "asked at 20 200, preview, opens");
    screen.openMenu({20, 100});
    // Opening a second menu ends the first one completely before the delegate is asked again.
    EXPECT_EQ(taken(log), "preview back, ends, asked at 20 100, preview, opens");
    screen.press(UIKey::Code::escape);
    screen.wait(0.3);
    // Drops what closing by Escape has written, so that the last check sees the refused request
    // alone.
    log.clear();
    screen.openMenu({20, 400});
    EXPECT_EQ(taken(log), "asked at 20 400");
}
