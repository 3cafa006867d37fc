/*
 * Checks small views one by one, mostly by the light or colour of single pixels. The helpers make
 * a plain coloured view and read the lightness of one point from a fresh picture, so a check right
 * after a setter sees what is drawn at that moment. Where a change is animated, the same point is
 * read before and after a wait; where it has to be immediate, there is no wait. Every test builds
 * its own screen and shares nothing with the others.
 */
#include "PellamComponents/BlinkingView.h"
#include "PellamComponents/BlurEffectView.h"
#include "PellamComponents/CameraButton.h"
#include "PellamComponents/CircularProgressView.h"
#include "PellamComponents/FadingView.h"
#include "PellamComponents/NonKeyboardHostingController.h"
#include "PellamComponents/PageControlFlat.h"
#include "PellamComponents/PassThroughView.h"
#include "PellamComponents/SliderTitleView.h"
#include "PellamComponents/VerticallyCenteredTextView.h"
#include "platform/ui/UIScrollView.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

Ref<UIView> tile(const CGRect& frame, const UIColor& color) {
    const auto view = make<UIView>(frame);
    view->setBackgroundColor(color);
    return view;
}

// Takes a whole new picture for each point, at scale 1 so that points and pixels are the same.
double lightAt(ScreenDriver& screen, int x, int y) {
    return screen.picture(1).pixelColor(x, y).lightnessF();
}

} // namespace

TEST(PassThroughTest, onlyWhatCanBeTouchedTakesTouches) {
    ScreenDriver screen;
    const auto behind = tile({0, 0, 390, 844}, UIColor::black());
    // It covers x from 0 to 200, while the button reaches from 150 to 250 and so stands out on the
    // right.
    const auto front = make<PassThroughView>(CGRect(0, 0, 200, 200));
    const auto button = tile({150, 50, 100, 40}, UIColor::white());
    front->addSubview(button);
    screen.window().addSubview(behind);
    screen.window().addSubview(front);
    const auto hit = [&](CGPoint point) { return screen.window().hitTest(point); };
    EXPECT_EQ(hit({20, 20}), behind);
    EXPECT_EQ(hit({160, 60}), button);
    EXPECT_EQ(hit({240, 60}), button) << "beyond the view that holds it";
    button->setAlpha(0);
    // A button that is transparent or takes no touches lets them through to the view behind, as
    // the empty part of its holder does.
    EXPECT_EQ(hit({160, 60}), behind);
    button->setAlpha(1);
    button->setUserInteractionEnabled(false);
    EXPECT_EQ(hit({160, 60}), behind);
}

TEST(FadingTest, eachEdgeFadesInItsOwnWay) {
    ScreenDriver screen;
    const auto view = make<components::FadingView>(CGRect(0, 0, 200, 300));
    view->setBackgroundColor(UIColor::white());
    screen.window().addSubview(view);
    screen.wait(0.1);
    // Down from the top the light rises to full within 31 points, while the left edge is not faded
    // at all.
    EXPECT_NEAR(lightAt(screen, 100, 6), 0.1, 0.03);
    EXPECT_NEAR(lightAt(screen, 100, 18), 0.55, 0.03);
    EXPECT_EQ(lightAt(screen, 100, 31), 1);
    EXPECT_EQ(lightAt(screen, 1, 150), 1);
    view->setLeftToRight(true);
    // The far edge now fades over 100 of the 200 points, from x = 100 on. Its middle is x = 150,
    // where the custom half value asks for 0.8. The empty first argument leaves the near edge as
    // it was, 0.1 at x = 6.
    view->setFadeBottom(100);
    view->setCustomHalfValue({}, {0.5, UIColor::gray(0, 0.8)});
    EXPECT_NEAR(lightAt(screen, 6, 150), 0.1, 0.03);
    EXPECT_NEAR(lightAt(screen, 150, 150), 0.8, 0.03);
    EXPECT_EQ(lightAt(screen, 60, 1), 1);
}

TEST(ProgressTest, theRingFillsFromTheTop) {
    ScreenDriver screen;
    const auto ring = make<CircularProgressView>(CGRect(100, 100, 96, 96));
    ring->setProgressLineWidth(8);
    screen.window().addSubview(ring);
    // The points asked for lie 43 or 44 from the centre at 148, within the line of 8 at the ring's
    // edge.
    const auto isFilled = [&](int x, int y) { return lightAt(screen, x, y) > 0.9; };
    ring->setProgress(0.3);
    screen.wait(0.1);
    EXPECT_FALSE(isFilled(191, 148));
    screen.wait(0.5);
    // 0.3 of the way round from the top passes the right at 0.25 but not the bottom at 0.5.
    EXPECT_TRUE(isFilled(191, 148));
    EXPECT_FALSE(isFilled(148, 191));
    EXPECT_FALSE(isFilled(104, 148));
    screen.save("progress-ring");
    // The progress is held to 1 and reads so at once, while the drawn ring needs about half a
    // second to follow.
    ring->setProgress(7);
    EXPECT_EQ(ring->progress(), 1);
    EXPECT_FALSE(isFilled(104, 148));
    screen.wait(0.6);
    EXPECT_TRUE(isFilled(104, 148));
    ring->setProgress(0);
    EXPECT_TRUE(isFilled(104, 148));
    screen.wait(0.6);
    screen.save("progress-none");
    // The top is where the ring begins, and at 0 not even a dot may remain there.
    EXPECT_FALSE(isFilled(148, 104));
}

TEST(CameraButtonTest, theShutterShowsWhatItDoes) {
    ScreenDriver screen;
    const auto shutter = make<CameraButton>();
    shutter->setFrame({100, 100, 66, 66});
    screen.window().addSubview(shutter);
    screen.wait(0.1);
    const auto colorAt = [&](int x, int y) { return screen.picture(1).pixelColor(x, y); };
    const QColor black(Qt::black), white(Qt::white);
    // This point is 21 above the centre at 133. It is covered by the full shutter and comes free
    // when the shape shrinks during a recording.
    EXPECT_EQ(colorAt(133, 112), white);
    shutter->setVideoCapturing(true);
    const QColor red = colorAt(133, 112);
    // Compares the channels with each other, so the exact shade of red may change.
    EXPECT_GT(red.red(), red.green() + 80);
    shutter->setInProgress(true);
    screen.wait(0.2);
    screen.save("shutter-half-way");
    screen.wait(0.3);
    EXPECT_EQ(colorAt(133, 112), black);
    EXPECT_EQ(colorAt(133, 133), red);
    // The step back to photos is not animated, so there is no wait before the next check.
    shutter->setVideoCapturing(false);
    EXPECT_EQ(colorAt(133, 112), white) << "at once";
    screen.touchDown({133, 133});
    screen.wait(0.5);
    EXPECT_LT(colorAt(133, 133).lightnessF(), 0.6);
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(colorAt(133, 133), white);
}

TEST(PageControlTest, theLongDotFollowsThePages) {
    ScreenDriver screen;
    const auto dots = make<PageControlFlat>(CGRect(0, 100, 200, 20));
    dots->createView(3, 0, UIColor::white(), {});
    screen.window().addSubview(dots);
    const auto pages = make<UIScrollView>(CGRect(0, 0, 100, 100));
    // The long dot is 25 wide, the others 10, with gaps of 10, together 65, so the row begins at
    // (200 - 65) / 2 = 67.5. At offset 90 of a page 100 wide, 0.9 of the 15 points between the
    // widths has moved on: 25 - 13.5 = 11.5 and 10 + 13.5 = 23.5. The second dot then begins at
    // 67.5 + 11.5 + 10 = 89. Offsets before the first and after the last page count as those
    // pages.
    const struct {
        double offset;
        int page;
        std::array<double, 3> places, widths;
    } cases[] = {{0, 0, {67.5, 102.5, 122.5}, {25, 10, 10}},
                 {50, 0, {67.5, 95, 122.5}, {17.5, 17.5, 10}},
                 {90, 1, {67.5, 89, 122.5}, {11.5, 23.5, 10}},
                 {-30, 0, {67.5, 102.5, 122.5}, {25, 10, 10}},
                 {230, 2, {67.5, 87.5, 107.5}, {10, 10, 25}}};
    for (const auto& [offset, page, places, widths] : cases) {
        pages->setContentOffset({offset, 0});
        dots->scrollViewDidScroll(*pages);
        EXPECT_EQ(dots->currentPage(), page) << offset;
        for (std::size_t i = 0; i < 3; ++i) {
            EXPECT_NEAR(dots->subviews()[i]->frame().minX(), places[i], 1e-9) << offset;
            EXPECT_NEAR(dots->subviews()[i]->frame().width(), widths[i], 1e-9) << offset;
        }
    }
    EXPECT_NEAR(dots->subviews()[0]->alpha(), 0.4, 1e-9);
    // Pages without width must be borne, too, as the offset is measured in page widths.
    pages->setFrame({});
    dots->scrollViewDidScroll(*pages);
    // 60 points are too few for the 65 of three dots, and then there are no pages at all.
    const auto narrow = make<PageControlFlat>(CGRect(0, 0, 60, 20));
    narrow->createView(3, 0, UIColor::white(), {});
    EXPECT_EQ(narrow->numberOfPages(), 0);
}

TEST(PageControlTest, aTapBesideTheLongDotTurnsOnePage) {
    ScreenDriver screen;
    const auto dots = make<PageControlFlat>(CGRect(0, 100, 200, 20));
    dots->createView(3, 0, UIColor::white(), {});
    screen.window().addSubview(dots);
    std::vector<int> told;
    onChange(*dots, [&](int page) { told.push_back(page); });
    // The third tap at 190 finds the last page open and tells nothing. With page 2 open, 80 is
    // beside the first dot, which ends at 77.5, and yet it turns only to page 1.
    for (const double x : {190, 190, 190, 80, 10})
        screen.tap(CGPoint(x, 110));
    EXPECT_EQ(told, (std::vector<int>{1, 2, 1, 0}));
    EXPECT_EQ(dots->subviews()[0]->frame().width(), 25);
}

TEST(BlinkingTest, aCaretThatMovesCanBeSeen) {
    ScreenDriver screen;
    const auto caret = make<BlinkingView>(CGRect(10, 10, 20, 40));
    caret->setColor(UIColor::white());
    screen.window().addSubview(caret);
    screen.wait(0.5);
    // It is dim after half a second and bright after a whole one.
    EXPECT_NEAR(lightAt(screen, 20, 20), 0.1, 0.05);
    screen.wait(0.5);
    EXPECT_GT(lightAt(screen, 20, 20), 0.9);
    screen.wait(0.5);
    // By that rhythm it is dim again here. A change of its frame must start the blinking anew with
    // the bright part.
    caret->setFrame({10, 10, 20, 60});
    screen.wait(0.05);
    EXPECT_GT(lightAt(screen, 20, 20), 0.9);
}

TEST(BlurTest, glassHasAnyStrength) {
    ScreenDriver screen;
    // Black behind the glass, so whatever light is seen comes from the glass itself.
    screen.window().addSubview(tile({0, 0, 390, 844}, UIColor::black()));
    const auto glass = make<BlurEffectView>();
    glass->setFrame({0, 0, 390, 844});
    glass->radius = 0.0;
    screen.window().addSubview(glass);
    EXPECT_EQ(lightAt(screen, 195, 400), 0);
    glass->radius = 1.0;
    const double full = lightAt(screen, 195, 400);
    glass->radius = 0.5;
    EXPECT_GT(full, 0.2);
    // The radius works as a strength from 0 to 1, and half of it gives half the light.
    EXPECT_NEAR(lightAt(screen, 195, 400), full / 2, 0.02);
    glass->style = UIBlurEffect::Style::dark;
    EXPECT_LT(lightAt(screen, 195, 400), 0.1);
}

TEST(CenteredTextTest, aShortTextStandsInTheMiddle) {
    ScreenDriver screen;
    const auto view = make<VerticallyCenteredTextView>(CGRect(0, 0, 200, 200));
    screen.window().addSubview(view);
    // These insets are the view's own to set: the caller's are replaced, the top by half of the
    // free height and the others by 0.
    view->setContentInset({1, 2, 3, 4});
    view->setText(u"One"_s);
    screen.wait(0.1);
    EXPECT_EQ(view->contentInset(), (UIEdgeInsets{(200 - view->contentSize().height) / 2, 0, 0, 0}));
    // Thirty lines are higher than the view, and the top inset must stop at 0 instead of going
    // below it.
    view->setText(u"One\n"_s.repeated(30));
    screen.wait(0.1);
    EXPECT_EQ(view->contentInset(), UIEdgeInsets());
}

TEST(SliderTitleTest, theLockTurnsAtEachTap) {
    ScreenDriver screen;
    const auto model = make<SliderTitleModel>(u"viewer.selected_duration"_s, u"05:00"_s);
    int taps = 0, numberTaps = 0;
    const auto host =
        make<NonKeyboardHostingController>(SliderTitleView{model, [&] { ++numberTaps; }, [&] { ++taps; }});
    host->view()->setFrame({0, 100, 390, 24});
    // The controller does not keep extra insets. These would take 20 of the 24 points that the
    // title has.
    host->setAdditionalSafeAreaInsets({10, 0, 10, 0});
    screen.window().addSubview(host->view());
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows("Length (05:00)"));
    EXPECT_EQ(host->additionalSafeAreaInsets(), UIEdgeInsets());
    screen.save("slider-title-open");
    const QImage open = screen.picture(1);
    const Ref<UIView> title = screen.find(u"Length (05:00)"_s);
    const CGRect place = title->convertTo(nullptr, title->bounds());
    // The lock stands to the right of the text, 8 points away, and the tap goes 10 points into it.
    screen.tap({place.maxX() + 8 + 10, 112});
    screen.wait(0.1);
    screen.save("slider-title-locked");
    EXPECT_NE(screen.picture(1), open);
    screen.tap({place.maxX() + 8 + 10, 112});
    screen.wait(0.1);
    // The second tap must bring back the first picture to the pixel. The callbacks here only
    // count, so the lock turns without their help.
    EXPECT_EQ(screen.picture(1), open);
    EXPECT_EQ(taps, 2);
    screen.tap({place.maxX() - 20, 112});
    EXPECT_EQ(numberTaps, 1);
    // A change in the model alone has to reach the text on the screen.
    model->numberText = u"04:59"_s;
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows("Length (04:59)"));
}
