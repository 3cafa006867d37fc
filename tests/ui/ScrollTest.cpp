/*
 * Drives scroll views with simulated fingers, wheel and keys, and checks where they come to rest
 * and what their delegate hears. Many tests share a strip of items that snaps to whole items and
 * logs its delegate calls; the others build plain pages of a given size. Time passes through the
 * screen driver, so a test acts, waits for the motion to end and then compares offsets. Reading
 * the log also empties it, so each comparison covers just what happened since the last one.
 */
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

namespace {

// Items of 100 with gaps of 20 pass under a frame in the middle, where one always comes to rest.
class Strip : public UIView, public UIScrollViewDelegate {
public:
    // The inset on both sides lets the first and the last item reach the middle. At a width of 390
    // it is (390 - 100) / 2 = 145, so the offset runs from -145 for item 0 to 2380 - 390 + 145 =
    // 2135 for item 19.
    explicit Strip(const CGRect& frame)
        : UIView(frame) {
        addSubview(scrollView);
        scrollView->delegate = this;
        scrollView->decelerationRate = UIScrollView::DecelerationRate::fast;
        const double room = (frame.width() - 100) / 2;
        scrollView->setContentInset({0, room, 0, room});
        scrollView->setContentSize({20 * 120.0 - 20, frame.height()});
        // Setting the insets and the size may already have been logged as scrolling.
        log.clear();
    }

    const Ref<UIScrollView> scrollView = make<UIScrollView>(bounds());
    QStringList log;

    double offsetOf(int item) const { return item * 120 - (bounds().width() - 100) / 2; }
    // The inverse of offsetOf. It is not rounded, so a strip at rest between two items shows up as
    // a fraction: offset 215 gives exactly 3, offset 275 gives 3.5.
    double item() const { return (scrollView->contentOffset().x + (bounds().width() - 100) / 2) / 120; }
    void select(int index) {
        // Stays set until the scroll view reports the end of the animation. If that call were left
        // out after an interruption, the flag would hang; a test below relies on this.
        isScrolling = true;
        scrollView->setContentOffset({offsetOf(index), 0}, true);
    }
    bool isScrolling = false;

    void scrollViewDidScroll(UIScrollView&) override { add("scroll"); }
    void scrollViewWillBeginDragging(UIScrollView&) override { add("begin"); }
    // The target can be changed by the delegate: the scroll view comes to rest where it is left on
    // return. Speed and proposal are noted before it is moved to the nearest item. A proposal of
    // 253 gives (253 + 145) / 120 = 3.32, so item 3 and a target of 215.
    void scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) override {
        speed = velocity.x;
        proposed = target.x;
        target.x = offsetOf(int(std::lround((target.x - offsetOf(0)) / 120)));
        add("end");
    }
    void scrollViewDidEndDragging(UIScrollView&, bool decelerates) override { add(decelerates ? "glide" : "stay"); }
    void scrollViewDidEndDecelerating(UIScrollView&) override { add("rest"); }
    void scrollViewDidEndScrollingAnimation(UIScrollView&) override {
        isScrolling = false;
        add("animated");
    }

    double speed = 0, proposed = 0;

private:
    void add(const char* call) {
        // Calls repeated in a row count once, since the number of scroll steps depends on the
        // timing. The order of different calls is kept.
        if (log.isEmpty() || log.back() != QLatin1String(call)) log.append(QString::fromLatin1(call));
    }
};

struct StripScreen : ScreenDriver {
    StripScreen() {
        window().addSubview(strip);
        // Lets pending layout happen first, so that its calls are cleared with the rest and a test
        // starts with an empty log.
        wait(0);
        strip->log.clear();
    }
    // Hands over the log and leaves an empty one behind.
    QString said() { return std::exchange(strip->log, {}).join(u' '); }

    const Ref<Strip> strip = make<Strip>(CGRect(0, 100, 390, 120));
};

Ref<UIScrollView> page(UIView& parent, const CGRect& frame, CGSize contents) {
    const auto view = make<UIScrollView>(frame);
    view->setContentSize(contents);
    parent.addSubview(view);
    return view;
}

} // namespace

TEST(ScrollTest, aFlingEndsOnAnItemAndTellsEachStepInOrder) {
    StripScreen screen;
    EXPECT_EQ(screen.strip->item(), 0);
    screen.fling({300, 150}, {-200, 0});
    EXPECT_TRUE(screen.strip->scrollView->isDecelerating());
    screen.wait(3);
    EXPECT_EQ(screen.said(), "begin scroll end glide scroll rest");
    EXPECT_NEAR(screen.strip->speed, 2, 0.01);
    // The finger's way of 200 plus 99 for each unit of speed: from -145 with a speed of 2 this is
    // 253, which the strip then turns into item 3.
    EXPECT_NEAR(screen.strip->proposed, screen.strip->offsetOf(0) + 200 + screen.strip->speed * 99, 1e-6);
    EXPECT_EQ(screen.strip->item(), 3);

    // A way of 30 is only a quarter of the step of 120, so the nearest item is still the old one.
    screen.drag({200, 150}, {-30, 0});
    screen.wait(3);
    EXPECT_EQ(screen.said(), "begin scroll end glide scroll rest") << "back to where it was";
    EXPECT_EQ(screen.strip->item(), 3);
    // From item 3 to the last one there are 16 * 120 = 1920 points, and the fingers alone cover 8
    // * 370 = 2960. The flings follow without a pause, so each catches a strip that is still
    // moving.
    for (int i = 0; i < 8; ++i)
        screen.fling({380, 150}, {-370, 0}, 0.05);
    screen.wait(3);
    EXPECT_EQ(screen.strip->item(), 19);
}

TEST(ScrollTest, contentsThatAreCaughtStillComeToAProperRest) {
    StripScreen screen;
    screen.fling({300, 150}, {-200, 0});
    screen.wait(0.1);
    screen.said();
    // The tap lands on a gliding strip. It ends the glide, which is told as rest, and counts as a
    // new drag without any way; letting go must again pick an item, or the strip would stay
    // between two.
    screen.tap({200, 150});
    EXPECT_TRUE(screen.said().startsWith(u"rest begin end glide"_s));
    screen.wait(2);
    EXPECT_EQ(screen.strip->item(), std::round(screen.strip->item()));

    const auto list = page(screen.window(), {0, 300, 390, 400}, {390, 1000});
    // Pulled beyond its beginning, the page is caught on its way back and must still return to 0.
    screen.drag({200, 350}, {0, 200});
    screen.wait(0.05);
    EXPECT_LT(list->contentOffset().y, 0);
    screen.tap({200, 500});
    screen.wait(2);
    EXPECT_EQ(list->contentOffset().y, 0);
}

TEST(ScrollTest, aDoubleClickReachesWhatItsFirstClickHasSetInMotion) {
    StripScreen screen;
    const auto item = make<UIView>(CGRect(0, 0, 2000, 120));
    screen.strip->scrollView->addSubview(item);
    const auto once = make<UITapGestureRecognizer>(), twice = make<UITapGestureRecognizer>();
    int clicks = 0, doubleClicks = 0;
    // The first click starts an animated scroll, so the second one meets moving contents. It must
    // complete the double click without stopping the animation.
    once->addAction([&](UIGestureRecognizer&) {
        ++clicks;
        screen.strip->select(3);
    });
    twice->numberOfTapsRequired = 2;
    twice->addAction([&](UIGestureRecognizer&) { ++doubleClicks; });
    item->addGestureRecognizer(once);
    item->addGestureRecognizer(twice);
    screen.doubleTap({200, 150});
    EXPECT_EQ(doubleClicks, 1);
    screen.wait(1);
    EXPECT_EQ(screen.strip->item(), 3) << "the way was not cut short";

    screen.fling({300, 150}, {-200, 0});
    screen.wait(0.1);
    // Clicks from the double click are dropped, so that only the tap on the gliding strip counts.
    clicks = 0;
    screen.tap({200, 150});
    EXPECT_EQ(clicks, 0) << "a click only stops what flies";
}

TEST(ScrollTest, theWheelDragsAStripAndLetsGoAfterAPause) {
    StripScreen screen;
    // Three notches make 180 points, that is 1.5 items. Without any speed added, lround takes the
    // half away from zero, hence item 2 at the end.
    for (int notch = 0; notch < 3; ++notch)
        screen.wheel({200, 150}, {0, 60});
    EXPECT_TRUE(screen.strip->scrollView->isDragging());
    screen.wait(0.2);
    EXPECT_TRUE(screen.strip->scrollView->isDragging());
    EXPECT_EQ(screen.said(), "begin scroll");
    screen.wait(2);
    EXPECT_EQ(screen.said(), "end glide scroll rest");
    EXPECT_EQ(screen.strip->item(), 2);
}

TEST(ScrollTest, keysThatNobodyWantsScrollTheForemostScreen) {
    ScreenDriver screen;
    const auto root = make<UIViewController>();
    screen.window().setRootViewController(root);
    const auto below = page(*root->view(), {0, 0, 390, 844}, {390, 5000});
    // Always returns the offset of the page below, even once a sheet covers it; that is how the
    // test sees that the covered page no longer moves.
    const auto at = [&](UIKey::Code key) {
        screen.press(key);
        screen.wait(1);
        return below->contentOffset().y;
    };
    using enum UIKey::Code;
    EXPECT_EQ(at(up), 0);
    EXPECT_EQ(at(down), 60);
    EXPECT_NEAR(at(pageDown), 60 + 844 * 0.8, 1);
    EXPECT_EQ(at(end), 5000 - 844);
    // The page is no wider than its frame, so a key for sideways leaves it alone.
    EXPECT_EQ(at(right), 5000 - 844);
    EXPECT_EQ(at(home), 0);

    const auto sheet = make<UIViewController>();
    const auto strip = page(*sheet->view(), {0, 0, 390, 844}, {2000, 844});
    root->present(sheet, false);
    screen.wait(1);
    EXPECT_EQ(at(right), 0);
    EXPECT_EQ(strip->contentOffset().x, 60);
}

TEST(ScrollTest, whateverCutsAnAnimationShortLeavesTheStripUsable) {
    StripScreen screen;
    screen.strip->select(5);
    screen.wait(1);
    EXPECT_EQ(screen.said(), "scroll animated");
    EXPECT_EQ(screen.strip->item(), 5);
    // Five ways to interrupt: a tap, a jump, another animation, setting the offset it already has,
    // and the wheel. Each must report the end of the running animation before it returns, as the
    // log is read without waiting.
    for (const auto& cut : std::vector<std::function<void()>>{
             [&] { screen.tap({200, 150}); },
             [&] { screen.strip->scrollView->setContentOffset({40, 0}); },
             [&] { screen.strip->select(9); },
             [&] { screen.strip->scrollView->setContentOffset(screen.strip->scrollView->contentOffset()); },
             [&] { screen.wheel({200, 150}, {0, 60}); },
         }) {
        screen.strip->select(0);
        screen.wait(0.1);
        ASSERT_TRUE(screen.strip->isScrolling);
        screen.said();
        cut();
        EXPECT_TRUE(screen.said().startsWith(u"animated"_s));
        screen.wait(2);
        EXPECT_FALSE(screen.strip->isScrolling);
        // Back to item 5, so that the next round again has a long way to item 0 to interrupt.
        screen.strip->select(5);
        screen.wait(1);
    }
}

TEST(ScrollTest, aDragMovesWhatCanGoThatWay) {
    ScreenDriver screen;
    const auto list = page(screen.window(), {0, 0, 390, 800}, {390, 3000});
    const auto row = page(*list, {0, 100, 390, 200}, {1200, 200});
    struct Case {
        CGPoint way;
        CGPoint list, row;
    };
    // The longer part of the way decides: mostly sideways moves the row, mostly upwards moves the
    // list. The second case starts from the first, so the row keeps its 100.
    for (const Case& each : {Case{{-100, 20}, {0, 0}, {100, 0}}, {{20, -100}, {0, 100}, {100, 0}}}) {
        screen.drag({200, 250}, each.way);
        screen.wait(2);
        EXPECT_EQ(list->contentOffset(), each.list);
        EXPECT_EQ(row->contentOffset(), each.row);
    }
    // The wheel belongs to the page that it can move; sideways to the row.
    screen.wheel({200, 100}, {0, 60});
    screen.wait(1);
    screen.wheel({200, 100}, {60, 0});
    screen.wait(1);
    EXPECT_EQ(list->contentOffset(), (CGPoint{0, 160}));
    EXPECT_EQ(row->contentOffset(), (CGPoint{160, 0}));
}

TEST(ScrollTest, contentsYieldAtTheirEndsAndComeBack) {
    ScreenDriver screen;
    const auto list = page(screen.window(), {0, 0, 390, 800}, {390, 1000});
    screen.touchDown({200, 300});
    screen.moveTo({200, 500});
    // The finger went 200 down, but the contents follow less and less beyond their end, so the
    // offset stays short of -200.
    EXPECT_LT(list->contentOffset().y, -80);
    EXPECT_GT(list->contentOffset().y, -200);
    screen.touchUp();
    screen.wait(2);
    EXPECT_EQ(list->contentOffset().y, 0);
    // Thrown at the end, they go a little too far.
    double farthest = 0;
    // The bounds begin at the content offset, so this catches the farthest point of the throw,
    // which is gone again once the list rests at 1000 - 800 = 200.
    const auto token = list->layer()->boundsPublisher().sink(
        [&](const CGRect& bounds) { farthest = std::max(farthest, bounds.minY()); });
    screen.fling({200, 500}, {0, -150}, 0.05);
    screen.wait(3);
    EXPECT_GT(farthest, 205);
    EXPECT_LT(farthest, 400);
    EXPECT_EQ(list->contentOffset().y, 200);
    list->bounces = false;
    screen.drag({200, 500}, {0, -100});
    EXPECT_EQ(list->contentOffset().y, 200);
}

TEST(ScrollTest, contentsStayClearOfBarsAndWithinTheirRange) {
    ScreenDriver screen;
    const auto sheet = make<UIView>(CGRect(0, 0, 390, 400));
    screen.window().addSubview(sheet);
    const auto list = page(*sheet, {0, 0, 390, 400}, {390, 1000});
    sheet->setAdditionalSafeAreaInsets({68, 0, 52, 0});
    EXPECT_EQ(list->contentOffset().y, -68) << "the first row lies below the header";
    list->setContentOffset({0, 5000});
    EXPECT_EQ(list->contentOffset().y, 5000) << "what the program sets holds";
    // With 52 kept clear at the bottom, the end lies at 1000 - 400 + 52 = 652. With contents of
    // 600 it moves to 252, and the offset is drawn back with it.
    list->setContentOffset({0, 652});
    list->setContentSize({390, 600});
    EXPECT_EQ(list->contentOffset().y, 252);
    // 252 - 300 = -48 is still within the range, which begins at -68, so nothing springs back.
    screen.drag({200, 100}, {0, 300});
    screen.wait(2);
    EXPECT_EQ(list->contentOffset().y, -48) << "not yet at the beginning";
    list->setAdjustsInsetForSafeArea(false);
    screen.drag({200, 100}, {0, 300});
    screen.wait(2);
    EXPECT_EQ(list->contentOffset().y, 0);
}

TEST(ScrollTest, switchingOffEndsADrag) {
    StripScreen screen;
    screen.touchDown({300, 150});
    screen.moveTo({200, 150});
    // Switched off with the finger still down: the drag ends here and the later move is ignored,
    // yet the delegate hears the full sequence down to the rest.
    screen.strip->scrollView->setScrollEnabled(false);
    screen.moveTo({100, 150});
    EXPECT_FALSE(screen.strip->scrollView->isDragging());
    screen.touchUp();
    screen.wait(1);
    EXPECT_EQ(screen.said(), "begin scroll end glide scroll rest");
    screen.drag({300, 150}, {-100, 0});
    EXPECT_EQ(screen.said(), "");
}

TEST(ScrollTest, fingersZoomAboutTheirMiddle) {
    struct Photo : Object, UIScrollViewDelegate {
        Ref<UIView> picture = make<UIView>(CGRect(0, 0, 390, 400));
        int zooms = 0;
        Ref<UIView> viewForZooming(UIScrollView&) override { return picture; }
        void scrollViewDidZoom(UIScrollView&) override { ++zooms; }
    };
    ScreenDriver screen;
    const auto photo = make<Photo>();
    const auto view = page(screen.window(), {0, 0, 390, 400}, {390, 400});
    view->addSubview(photo->picture);
    view->delegate = photo.get();
    view->maximumZoomScale = 4;
    const CGPoint before = photo->picture->convertFrom(nullptr, CGPoint{100, 300});
    screen.pinch({100, 300}, 3);
    // Three steps of 1.1 each: 1.1 * 1.1 * 1.1 = 1.331, well below the maximum of 4. The point of
    // the picture between the fingers must stay under them.
    EXPECT_NEAR(view->zoomScale(), 1.331, 1e-9);
    EXPECT_NEAR(photo->picture->convertFrom(nullptr, CGPoint{100, 300}).x, before.x, 1e-6);
    EXPECT_NEAR(photo->picture->convertFrom(nullptr, CGPoint{100, 300}).y, before.y, 1e-6);
    EXPECT_NEAR(view->contentSize().width, 390 * 1.331, 1e-6);
    EXPECT_GE(photo->zooms, 3);
    photo->zooms = 0;
    view->setZoomScale(1);
    // A scale set by the program, without animation, is not reported to the delegate.
    EXPECT_EQ(photo->zooms, 0);
    EXPECT_NEAR(photo->picture->frame().minX(), 0, 1e-9);
    EXPECT_NEAR(photo->picture->frame().width(), 390, 1e-9);
}

TEST(ScrollTest, whatIsDraggedItselfIsNotScrolledAway) {
    struct Slider : UIView {
        using UIView::UIView;
        bool yieldsToScrolling() const override { return false; }
        void touchesMoved(const UITouches&, const UIEvent&) override { ++moves; }
        // A cancelled touch pulls the count far below zero, so the check for more than 5 moves
        // also fails if the list takes the finger over midway.
        void touchesCancelled(const UITouches&, const UIEvent&) override { moves = -100; }
        int moves = 0;
    };
    ScreenDriver screen;
    const auto list = page(screen.window(), {0, 0, 390, 800}, {390, 3000});
    const auto slider = make<Slider>(CGRect(0, 0, 390, 50));
    list->addSubview(slider);
    screen.drag({200, 20}, {0, -100});
    EXPECT_GT(slider->moves, 5);
    EXPECT_EQ(list->contentOffset().y, 0);
}
