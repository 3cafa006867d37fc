/*
 * Drives a full-screen editor that cuts the background out of a photo, using taps, drags, keys and
 * the wheel, and judges it by window pixels, visible texts and the picture given to its save
 * handler. A test builds a Screen, which presents the editor over an empty root controller, and
 * may then enter through cutOut, which looks for a subject, or byHand, which opens the brush on
 * the whole photo. Pixels are compared with the known colours of a drawn picture: erased ground
 * loses its green of 110, erased subject its red of 200. The waits between steps matter, because
 * presentation, bubbles and saving take time.
 */
#include "Vantile/cutout/RemoveBackgroundViewController.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/JSON.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/ScreenDriver.h"

#include <QPainter>

#include <gtest/gtest.h>

namespace {

// A red cup on a green table.
Ref<UIImage> photo(bool hasSubject = true) {
    // The circle drawn below spans 170 to 690 across and 350 to 870 down. Tests rely on this:
    // photo pixel (430, 610) is its middle and (60, 60) is ground. Scaled to a window 390 wide,
    // 430 * 390 / 900 gives about 186, the x that many tests probe.
    QImage picture(900, 1200, QImage::Format_RGB32);
    picture.fill(QColor(70, 110, 90));
    // Without the circle the picture has one colour throughout, so a search finds nothing and any
    // darker pixel comes from a brush stroke.
    if (hasSubject) {
        QPainter painter(&picture);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(200, 40, 30));
        painter.drawEllipse(QPoint(430, 610), 260, 260);
    }
    return make<UIImage>(make<CGImage>(picture));
}

// Holds the window, the presented editor and the knobs of a pretended save. The save handler
// captures this object by address, so it has to stay in place while a save is running.
class Screen {
public:
    explicit Screen(const Ref<UIImage>& image, const Ref<CGImage>& formerMask = nullptr, CGSize size = {390, 844})
        : driver(size)
        , cutouts(make<RemoveBackgroundViewController>(image, formerMask)) {
        const auto root = make<UIViewController>();
        driver.window().setRootViewController(root);
        cutouts->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
        // The result is stored before the sleep, so a test can notice that saving has begun while
        // it is still pending. Both knobs are read when the handler runs, secondsToSave before the
        // sleep and canSave after it, so a test may change them between two saves.
        cutouts->saveHandler = [this](Ref<UIImage> cutout) -> Task<bool> {
            result = cutout;
            co_await Task<>::sleep(secondsToSave);
            co_return canSave;
        };
        root->present(cutouts, true);
        // The presentation is animated; taps that follow need the editor in its final place.
        driver.wait(0.5);
    }

    // Enters without a search for a subject, so the test starts from an unerased photo.
    void byHand() {
        driver.tap("What should stay?");
        driver.tap("By hand");
        driver.wait(3);
    }

    // Returns once the erasing tools are there. A failed ASSERT leaves this helper alone: the
    // failure is recorded, but the calling test goes on.
    void cutOut() {
        driver.tap("Remove background");
        ASSERT_TRUE(runUntil([&] { return driver.shows("Erase"); }));
        driver.wait(2.5);
    }

    // Takes a new picture of the window for each call, at a scale where one point is one pixel, so
    // coordinates are those used for taps. Fractions are cut off: 54.9 reads pixel 54.
    QColor at(double x, double y) { return driver.picture(1).pixelColor(int(x), int(y)); }

    // Declared first and therefore destroyed last, after the editor and the result have been
    // released.
    ScreenDriver driver;
    Ref<RemoveBackgroundViewController> cutouts;
    // Null until the save handler has been called; a test sets it back to null to wait for the
    // next save.
    Ref<UIImage> result;
    bool canSave = true;
    double secondsToSave = 0;
};

} // namespace

TEST(RemoveBackground, FindsTheSubjectAndHandsItOverAtFullSize) {
    Screen screen(photo());
    screen.driver.save("cutout-start");
    screen.cutOut();
    screen.driver.save("cutout-refine");
    EXPECT_EQ(screen.at(186, 440), QColor(200, 40, 30));
    // The ground had a green of 110, so a value under 50 means that it is no longer drawn here.
    EXPECT_LT(screen.at(20, 440).green(), 50) << "the ground has blown away";

    // The handler will answer false, and the editor then has to stay open with its work.
    screen.canSave = false;
    screen.driver.tap("Done");
    ASSERT_TRUE(runUntil([&] { return bool(screen.result); }));
    // The result appears before the handler has answered, so this leaves time for the refusal to
    // arrive and for a wrong dismissal to show.
    screen.driver.wait(1);
    EXPECT_TRUE(screen.driver.shows("Erase")) << "What could not be kept must not be lost";
    // These are coordinates of the photo, not of the window: the middle of the circle must be
    // opaque and a corner of the ground fully transparent, at the original 900 by 1200.
    const QImage cutout = screen.result->cgImage()->pixels();
    EXPECT_EQ(cutout.size(), QSize(900, 1200));
    EXPECT_EQ(qAlpha(cutout.pixel(430, 610)), 255);
    EXPECT_EQ(qAlpha(cutout.pixel(60, 60)), 0);

    screen.canSave = true;
    // Without this the wait below would end at once on the picture from the refused save.
    screen.result = nullptr;
    // A stroke makes a change since the last attempt, so leaving would normally raise the
    // question.
    screen.driver.drag({186, 400}, {0, 60});
    screen.driver.tap("Done");
    // May still be set after the tap, because the handler reads it when it starts. The two seconds
    // hold the save open for Escape and Cancel below.
    screen.secondsToSave = 2;
    screen.driver.press(UIKey::Code::escape);
    ASSERT_TRUE(runUntil([&] { return bool(screen.result); }));
    EXPECT_FALSE(screen.driver.shows("Discard changes")) << "What is being kept needs no question";
    screen.driver.tap("Cancel");
    EXPECT_TRUE(screen.driver.shows("Discard changes")) << "but for who doesn't want to wait";
    // Longer than the two seconds of saving, so the save succeeds while the question is open and
    // has to take both away.
    screen.driver.wait(4);
    EXPECT_FALSE(screen.driver.shows("Discard changes"));
    EXPECT_FALSE(screen.driver.shows("Erase")) << "The screen goes with its question";
}

TEST(RemoveBackground, WhereNothingStandsOutItSaysSoAndOpensTheBrush) {
    Screen screen(photo(false));
    screen.driver.tap("What should stay?");
    screen.driver.wait(0.5);
    screen.driver.save("cutout-choices");
    screen.driver.tap("A person");
    ASSERT_TRUE(runUntil([&] { return screen.driver.shows("Nothing was found to cut out"); }));
    EXPECT_TRUE(screen.driver.shows("What should stay?")) << "There are other ways";

    // Throws away what the search for a person reported, so the loop below sees the events of the
    // next search and no others.
    takeReportedEvents();
    screen.driver.tap("Remove background");
    ASSERT_TRUE(runUntil([&] { return screen.driver.shows("No clear subject was found"); }));
    for (const AnalyticsEvent& event : takeReportedEvents())
        EXPECT_NE(writeJSON(event.parameters), R"({"Segment Object":""})")
            << "In a small picture, a piece of something may look like a subject";
    screen.driver.wait(0.5);
    screen.driver.save("cutout-nothing");
    screen.driver.wait(2.5);
    EXPECT_EQ(screen.at(186, 440), QColor(70, 110, 90)) << "Everything is there at first";
    // The stroke runs from y 300 to 500 and is probed halfway, at 400. Green has to fall from 110
    // to under 90, so a partly transparent result is enough.
    screen.driver.drag({100, 300}, {0, 200});
    EXPECT_LT(screen.at(100, 400).green(), 90);

    screen.driver.tap("Brush");
    screen.driver.tap("Smart");
    // Escape closes the brush bubble here, so the drag that follows reaches the photo.
    screen.driver.press(UIKey::Code::escape);
    screen.driver.wait(0.5);
    // Drawn at x 250, well away from the stroke at 100, so that what is measured comes from the
    // smart brush alone.
    screen.driver.drag({250, 300}, {0, 200});
    EXPECT_LT(screen.at(250, 400).green(), 60) << "There is no subject to be spared";
}

TEST(RemoveBackground, GoesBackTwelveStepsAndForwardAgain) {
    Screen screen(photo(false));
    screen.byHand();
    // Columns lie 24 points apart, from 30 for the first to 342 for the fourteenth, all inside a
    // window 390 wide.
    const auto column = [](int i) { return 30.0 + 24 * i; };
    // Fourteen strokes against twelve steps that are kept: undo can take back columns 13 down to
    // 2, while 0 and 1 stay erased for good.
    for (int i = 0; i < 14; ++i)
        screen.driver.drag({column(i), 300}, {0, 200});
    const auto isErased = [&](int i) { return screen.at(column(i), 400).green() < 90; };
    EXPECT_TRUE(isErased(13));
    screen.driver.save("cutout-strokes");
    // More presses than there are steps; the surplus ones must do nothing.
    for (int i = 0; i < 20; ++i)
        screen.driver.shortcut('z');
    EXPECT_TRUE(isErased(1)) << "Older steps are forgotten";
    EXPECT_FALSE(isErased(2));
    // Brings back the stroke undone last, which is column 2.
    screen.driver.tap("Redo");
    EXPECT_TRUE(isErased(2));
    screen.driver.tap("Restore");
    // Column 1 is past undoing but can still be painted back. These strokes are new steps, so
    // column 3, which was next in line for redo, is lost.
    screen.driver.drag({column(1), 300}, {0, 200});
    screen.driver.drag({column(1), 300}, {0, 200});
    EXPECT_FALSE(isErased(1));
    screen.driver.shortcut('y');
    EXPECT_FALSE(isErased(3)) << "A new stroke ends what could come back";
    // Swaps what is kept and what is gone: column 1 was just restored and disappears, column 2 was
    // erased and returns.
    screen.driver.tap("Invert");
    EXPECT_TRUE(isErased(1));
    EXPECT_FALSE(isErased(2));

    // With changes present, Escape asks first, and Cancel here answers the question instead of
    // leaving the editor.
    screen.driver.press(UIKey::Code::escape);
    screen.driver.tap("Cancel");
    EXPECT_TRUE(isErased(1)) << "A key pressed by mistake costs no work";
    screen.driver.press(UIKey::Code::escape);
    screen.driver.tap("Discard changes");
    screen.driver.wait(1);
    EXPECT_FALSE(screen.driver.shows("Restore"));
}

TEST(RemoveBackground, UndoTakesBackAStrokeThatIsStillHeld) {
    Screen screen(photo(false));
    screen.byHand();
    const auto isErased = [&](double x) { return screen.at(x, 400).green() < 90; };
    screen.driver.drag({60, 300}, {0, 200});
    // Pressed and moved but not released, so the stroke is visible before it has become a finished
    // step.
    screen.driver.touchDown(CGPoint{200, 300});
    screen.driver.moveTo({200, 500});
    EXPECT_TRUE(isErased(200));
    screen.driver.shortcut('z');
    // Letting go after the undo must not bring the stroke back or record it.
    screen.driver.touchUp();
    EXPECT_FALSE(isErased(200));
    EXPECT_TRUE(isErased(60)) << "the step before stays";
    // Reaches the first stroke directly, which shows that the interrupted one left no empty step
    // behind.
    screen.driver.shortcut('z');
    EXPECT_FALSE(isErased(60));
}

TEST(RemoveBackground, AStrokeMayBeginBesideThePhoto) {
    // A window this wide leaves free space to the right of the upright photo, where the strokes
    // can start.
    Screen screen(photo(false), nullptr, {1366, 768});
    screen.byHand();
    const QColor before = screen.at(400, 400);
    const auto view = as<UIView>(screen.driver.find("Brush on the photo"));
    const CGRect photo = view->convertTo(nullptr, view->bounds());
    // The strokes start 50 points right of the photo; below 1300 that is still inside the window
    // of 1366.
    ASSERT_LT(photo.maxX(), 1300);
    // What never reaches it is no step.
    screen.driver.drag(CGPoint{photo.maxX() + 50, 300}, {0, 200});
    screen.driver.shortcut('z');
    // Goes from 50 points outside to 100 inside the edge, so the probe 60 points inside lies on
    // its way.
    screen.driver.drag(CGPoint{photo.maxX() + 50, 400}, {-150, 0});
    const auto isErased = [&] { return screen.at(photo.maxX() - 60, 400).green() < 90; };
    EXPECT_TRUE(isErased());
    screen.driver.save("cutout-from-beside");
    // Misses the photo altogether. The undo after it must therefore take back the stroke before,
    // not an empty step.
    screen.driver.drag(CGPoint{photo.maxX() + 50, 300}, {0, 200});
    screen.driver.shortcut('z');
    EXPECT_FALSE(isErased());
    EXPECT_EQ(screen.at(400, 400), before);
}

TEST(RemoveBackground, KeysPaintWithTheSameBrush) {
    using enum UIKey::Code;
    Screen screen(photo(false));
    screen.byHand();
    ScreenDriver& driver = screen.driver;
    const auto isErased = [&](double x) { return screen.at(x, 436).green() < 90; };
    // Tabs through the controls until the photo has the focus. The limit of 20 keeps a missing
    // view from looping forever.
    for (int tries = 0; tries < 20; ++tries) {
        const auto reached = as<UIView>(driver.window().firstResponder());
        if (reached && reached->accessibilityLabel() == "Brush on the photo") break;
        driver.press(tab);
    }
    // Paints at the starting place, the middle of the window at x 195.
    driver.type(" ");
    // Two sizes of the brush, which has 50 points.
    for (int step = 0; step < 4; ++step)
        driver.press(left, true);
    // Enter paints like the space bar. Four moves have brought the brush from 195 to 95, 25 points
    // at a time. With 50 points across it covers 170 to 220 and 70 to 120, so 145 stays clear and
    // shows that moving alone paints nothing.
    driver.press(enter);
    driver.save("cutout-keys");
    EXPECT_TRUE(isErased(195) && isErased(95));
    EXPECT_FALSE(isErased(145));
    driver.shortcut('z');
    EXPECT_TRUE(isErased(195) && !isErased(95)) << "each is a step";
}

TEST(RemoveBackground, TheBrushIsChosenInABubble) {
    Screen screen(photo());
    screen.byHand();
    screen.driver.tap("Brush");
    screen.driver.save("cutout-brushes");
    screen.driver.tap("Color");
    screen.driver.save("cutout-color-brush");
    // The first tap chose the colour brush; this one, on the colour itself, opens the picker.
    screen.driver.tap("Color");
    const auto picker = as<UIColorPickerViewController>(screen.cutouts->presentedViewController());
    ASSERT_TRUE(picker);
    // Exactly the red of the circle, so the brush should take the subject and spare the ground.
    picker->choose(UIColor(200 / 255.0, 40 / 255.0, 30 / 255.0));
    screen.driver.wait(1);
    EXPECT_TRUE(screen.driver.shows("Flow (50%)")) << "The bubble is back";
    screen.driver.press(UIKey::Code::escape);
    screen.driver.wait(0.5);
    // One stroke across both colours: x 60 is still ground, since the circle begins near 73, and x
    // 180 is well inside it.
    screen.driver.drag({20, 440}, {300, 0});
    EXPECT_NEAR(screen.at(60, 440).green(), 110, 12) << "Another colour stays";
    EXPECT_LT(screen.at(180, 440).red(), 60);
}

TEST(RemoveBackground, TheBrushTakesItsColourFromThePhoto) {
    Screen screen(photo(), nullptr, {1366, 768});
    screen.byHand();
    const QColor red(200, 40, 30), green(70, 110, 90);
    screen.driver.tap("Color");
    screen.driver.tap("Color");
    screen.driver.wait(1);
    const auto colors = screen.cutouts->presentedViewController()->view();
    // In window coordinates the picker has to end before the photo begins, or it would cover what
    // a colour is to be taken from.
    EXPECT_LE(colors->convertTo(nullptr, colors->bounds()).maxX(), 316) << "there begin wide photos";
    screen.driver.touchDown({683, 420});
    screen.driver.save("cutout-color-from-photo");
    // Escape during a held touch gives up the choice; the release afterwards must not take a
    // colour, and the picker stays open.
    screen.driver.press(UIKey::Code::escape);
    screen.driver.touchUp();
    EXPECT_TRUE(as<UIColorPickerViewController>(screen.cutouts->presentedViewController())) << "nothing was taken";
    screen.driver.tap({683, 420});
    screen.driver.wait(1);
    EXPECT_FALSE(screen.cutouts->presentedViewController());
    // The tap that took the colour also lies on the photo, so the pixel must still be the
    // untouched red.
    EXPECT_EQ(screen.at(683, 420), red) << "nothing was painted";

    // Starts on the ground at 500 and ends in the circle at 680, so one stroke shows both that
    // green is spared and that red goes.
    screen.driver.drag({500, 420}, {180, 0});
    EXPECT_NEAR(screen.at(500, 420).green(), green.green(), 12);
    EXPECT_LT(screen.at(640, 420).red(), 60);
}

TEST(RemoveBackground, StaysWhereTwoFingersLeaveItUntilItIsWholeAgain) {
    Screen screen(photo());
    screen.byHand();
    screen.driver.pinch({186, 440}, 8);
    screen.driver.dragWithMiddleButton({186, 440}, {-150, 0});
    EXPECT_EQ(screen.at(186, 440), QColor(200, 40, 30));
    EXPECT_EQ(screen.at(330, 440), QColor(70, 110, 90));
    screen.driver.drag({30, 440}, {30, 0});
    screen.driver.save("cutout-near");
    const QColor green(70, 110, 90);
    // Far more than the photo can move. The scrolling has to stop at its edge, so x 2 shows ground
    // and not emptiness.
    screen.driver.wheel({186, 440}, {-9000, 0});
    screen.driver.wait(1);
    EXPECT_EQ(screen.at(2, 440), green) << "A wheel leads to the side of the photo";
    screen.driver.wheel({186, 440}, {9000, 0});
    screen.driver.wait(1);
    EXPECT_EQ(screen.at(388, 440), green) << "and to the other";
    // Pinches much further than needed; the photo has to stop at its whole size, with ground
    // visible near both sides of the window.
    screen.driver.pinch({186, 440}, -30);
    screen.driver.wait(0.5);
    screen.driver.save("cutout-whole-again");
    EXPECT_EQ(screen.at(10, 440), QColor(70, 110, 90));
    EXPECT_EQ(screen.at(380, 440), QColor(70, 110, 90));
}

// A wide window has the brush in a panel that is always open; it may come and go at any time.
TEST(RemoveBackground, TheBrushStandsInAPanelWhereThereIsRoom) {
    Screen screen(photo(), nullptr, {1366, 768});
    screen.driver.save("cutout-wide-start");
    screen.cutOut();
    screen.driver.save("cutout-wide");
    EXPECT_TRUE(screen.driver.shows("Flow (50%)"));
    EXPECT_TRUE(screen.driver.shows("Airbrush"));
    EXPECT_LT(screen.driver.placeOf("Restore").x, 300);
    const QColor red(200, 40, 30);
    EXPECT_EQ(screen.at(683, 420), red) << "in the middle of the window";

    // The stroke starts in the wide layout and goes on after the resize in narrow coordinates.
    // Points (683, 420) and (186, 440) both show the middle of the subject, so the stroke has to
    // survive the new layout.
    screen.driver.touchDown(CGPoint{620, 400});
    screen.driver.moveTo({683, 420});
    screen.driver.resize({390, 844});
    screen.driver.moveTo({186, 440});
    screen.driver.touchUp();
    screen.driver.wait(1);
    screen.driver.save("cutout-narrow-again");
    EXPECT_NE(screen.at(186, 440), red) << "the stroke has reached the middle";
    EXPECT_FALSE(screen.driver.shows("Flow (50%)"));
    screen.driver.tap("Brush");
    EXPECT_TRUE(screen.driver.shows("Flow (50%)"));
    // Moves the slider 40 points below its caption. The caption contains the value, so the old
    // text disappears as soon as the flow changes.
    screen.driver.drag(screen.driver.placeOf("Flow (50%)") + CGPoint{0, 40}, {60, 0});
    EXPECT_FALSE(screen.driver.shows("Flow (50%)"));
    screen.driver.save("cutout-bubble-flow");
    screen.driver.resize({800, 900});
    screen.driver.wait(1);
    screen.driver.save("cutout-800");
    EXPECT_FALSE(screen.driver.shows("Flow (50%)")) << "the panel knows what was chosen in the bubble";
    EXPECT_FALSE(screen.cutouts->presentedViewController());
    // A single undo is enough, because the stroke stayed one step through the change of size.
    screen.driver.tap("Undo");
    EXPECT_TRUE(runUntil([&] { return screen.at(540, 480) == red; }));
}

TEST(RemoveBackground, WhatWasCutOutBeforeCanBeRestored) {
    QImage mask(900, 1200, QImage::Format_Grayscale8);
    mask.fill(0);
    // Rows 0 to 499 are kept fully, rows 500 to 599 fade out and the rest stays 0. Row 550, for
    // example, gets 255 - 50 * 255 / 100 = 128.
    for (int y = 0; y < 600; ++y)
        std::fill_n(mask.scanLine(y), 900, uchar(y < 500 ? 255 : 255 - (y - 500) * 255 / 100));
    Screen screen(photo(), make<CGImage>(mask));
    const QColor green(70, 110, 90);
    EXPECT_EQ(screen.at(30, 200), green);
    EXPECT_LT(screen.at(30, 600).green(), 50);
    screen.driver.tap("Restore");
    screen.driver.wait(0.5);
    screen.driver.save("cutout-restore");
    // While Restore is chosen, erased parts shine through faintly: brighter than the bare
    // background, yet well below the 110 of the photo.
    const int faint = screen.at(30, 600).green();
    EXPECT_GT(faint, 45) << "what is missing can be seen";
    EXPECT_LT(faint, 80);
    // Two strokes over the same place, as a stroke at partial flow brings back just a part.
    screen.driver.drag({30, 600}, {60, 0});
    screen.driver.drag({30, 600}, {60, 0});
    EXPECT_GT(screen.at(60, 600).green(), 95);
    // One undo for each stroke, back to the mask the editor was opened with. That counts as
    // unchanged, so the program may end and Cancel closes without a question.
    screen.driver.tap("Undo");
    screen.driver.tap("Undo");
    EXPECT_TRUE(screen.cutouts->programMayEnd());
    screen.driver.tap("Cancel");
    screen.driver.wait(1);
    EXPECT_FALSE(screen.driver.shows("Restore")) << "nothing has changed, so nobody is asked";
}
