/*
 * Drives the screen for trimming a film by touch and keys and checks the range it hands back. Most
 * tests open a trimmer on a film of a minute, act on it through the screen driver, and call
 * expect(), which taps Done and reads the range from the save handler. The trimmer stays open
 * after that, so each step starts from the range the last one left. Distances on the strip turn
 * into seconds by its width: 243 points are 60 seconds.
 */
#include "PellamComponents/AVPlayerView.h"
#include "Vantile/video/TrimViewController.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/media/Clips.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

#include <algorithm>

namespace {

// Where the chosen part lies, on a strip of 243 points whose film lasts a minute.
constexpr double left = 104, width = 243, height = 789;
// Second 10 lies at 104 + 243 × 10 / 60 = 144.5.
double placeOf(double second) {
    return left + width * second / 60;
}

class Trim : public testing::Test {
protected:
    void open(const CMTimeRange& range) {
        const auto trimmer = make<TrimViewController>(film, range);
        trimmer->saveHandler = [this](const QUrl&, const CMTimeRange& chosen) { results.push_back(chosen); };
        screen.window().setRootViewController(trimmer);
        screen.wait(0.5);
    }
    // Old results are dropped first, so exactly one must come from this tap. The tolerance of 0.3
    // seconds is little more than one point on the strip.
    void expect(const char* what, double start, double end) {
        results.clear();
        screen.tap("Done");
        ASSERT_EQ(results.size(), 1u) << what;
        EXPECT_NEAR(results[0].start.seconds(), start, 0.3) << what;
        EXPECT_NEAR(results[0].end().seconds(), end, 0.3) << what;
    }

    const TemporaryHome home;
    const Clips clips;
    // Sixty pictures at one a second make the minute. It is made with clips, which therefore has
    // to be declared before it.
    const QUrl film = clips.film("minute.mov", 60, 1, {90, 160});
    ScreenDriver screen;
    std::vector<CMTimeRange> results;
};

TEST_F(Trim, thePartIsDragged) {
    open({CMTime(10, 1), CMTime(15, 1)});
    EXPECT_TRUE(screen.shows("Length (00:15.00 s)"));
    expect("as it was", 10, 25);
    // The sides of the frame lie outside of the part.
    screen.drag({placeOf(25) + 13, height}, {width / 6, 0});
    expect("a later end", 10, 35);
    screen.drag({placeOf(10) - 13, height}, {width / 12, 0});
    expect("a later start", 15, 35);
    screen.save("trim-dragged");
    screen.touchDown({placeOf(35) + 13, height});
    screen.moveTo({placeOf(50) + 13, height});
    // Escape comes while the finger is still down; lifting it afterwards must not bring the
    // dragged end back.
    screen.press(UIKey::Code::escape);
    screen.touchUp();
    expect("Escape puts the end back", 15, 35);
    // A drag that begins inside the part moves both ends by 10 seconds and keeps the length of 20.
    screen.drag({placeOf(25), height}, {-width / 6, 0});
    expect("the whole part", 5, 25);
    // This asks for 60 seconds to the left, but the part stops at 0 and keeps its length instead
    // of being squeezed.
    screen.drag({placeOf(15), height}, {-width, 0});
    expect("no further than the film begins", 0, 20);
    // The end stops 6 points from the start, which is 60 × 6 / 243, about 1.48 seconds.
    screen.drag({placeOf(20) + 13, height}, {-width, 0});
    expect("never shorter than can be taken hold of", 0, 60 * 6 / width);

    screen.drag({placeOf(1.5) + 13, height}, {width / 2, 0});
    const double end = 60 * 6 / width + 30;
    expect("long again", 0, end);
    // After this tap, a drag that would take 10 seconds off the end leaves it where it was.
    screen.tap({283, 685});
    screen.drag({placeOf(end) + 13, height}, {-width / 6, 0});
    expect("its length is locked", 0, end);
}

TEST_F(Trim, theTipLeavesAPictureAloneThatItDoesNotTouch) {
    screen.resize({1366, 768});
    open({CMTime(10, 1), CMTime(15, 1)});
    screen.save("trim-tip");
    ASSERT_TRUE(screen.shows("A clip lasts up to 05:00"));
    const auto& parts = screen.window().rootViewController()->view()->subviews();
    const auto picture =
        std::ranges::find_if(parts, [](const auto& part) { return as<AVPlayerView>(part) != nullptr; });
    // Has to stop the test here if no player was found, since the next line dereferences the
    // iterator.
    ASSERT_NE(picture, parts.end());
    EXPECT_NEAR((*picture)->center().x, 1366 / 2, 1);
}

TEST_F(Trim, keysMoveWhatWasHeldLast) {
    open({CMTime(10, 1), CMTime(15, 1)});
    // This film has a picture a second. Nobody has held anything yet: that is the end.
    screen.press(UIKey::Code::left);
    expect("the end", 10, 24);
    // Tab takes the focus to a button, so the arrows that follow no longer move an end.
    for (const auto code : {UIKey::Code::tab, UIKey::Code::right, UIKey::Code::right})
        screen.press(code);
    expect("nothing from a button", 10, 24);
    // Touching the frame's left side is enough to make the start the end that is held. The two
    // presses then move it from 10 to 12, a picture each.
    screen.tap({placeOf(10) - 13, height});
    screen.press(UIKey::Code::right);
    screen.press(UIKey::Code::right, true);
    expect("the start", 12, 24);
    const auto reach = [&](const char* name) {
        // The limit makes the test fail instead of going round forever when no view has that
        // label.
        for (int tabs = 0; tabs < 20; ++tabs) {
            screen.press(UIKey::Code::tab);
            if (as<UIView>(screen.window().firstResponder())->accessibilityLabel() == localized(name)) return;
        }
        FAIL() << name;
    };
    reach("viewer.time_start");
    screen.press(UIKey::Code::right);
    expect("the start, inwards", 13, 24);
    reach("viewer.time_end");
    screen.press(UIKey::Code::left);
    expect("the end, inwards", 13, 23);
    reach("viewer.trimmed_part");
    screen.press(UIKey::Code::right);
    expect("the whole part", 14, 24);
}

// Each press shows another picture, though times are whole milliseconds.
TEST_F(Trim, keysGoFromPictureToPicture) {
    const QUrl smooth = clips.film("smooth.mov", 120, 30, {90, 160});
    const auto trimmer = make<TrimViewController>(smooth, CMTimeRange{CMTime(1, 1), CMTime(2, 1)});
    CMTimeRange chosen;
    trimmer->saveHandler = [&](const QUrl&, const CMTimeRange& range) { chosen = range; };
    screen.window().setRootViewController(trimmer);
    screen.wait(0.5);
    // This film lasts 4 seconds, so a quarter of the width is second 1, where the start lies.
    // placeOf() counts with a minute and can't be used here.
    screen.tap({left + width / 4 - 13, height});
    const auto pictureAfter = [&](UIKey::Code key, int presses) {
        for (int i = 0; i < presses; ++i)
            screen.press(key);
        screen.press(UIKey::Code::enter);
        // Cutting off the fraction gives the picture's number. A step from 1 second to 1.033 would
        // give 30.99 and so still picture 30, while 1.034 gives 31.
        return int(chosen.start.seconds() * 30);
    };
    // Wherever the click has led.
    const int first = pictureAfter(UIKey::Code::right, 0);
    EXPECT_EQ(pictureAfter(UIKey::Code::right, 1), first + 1);
    EXPECT_EQ(pictureAfter(UIKey::Code::right, 19), first + 20);
    EXPECT_EQ(pictureAfter(UIKey::Code::left, 20), first);
}

TEST_F(Trim, theLengthIsTyped) {
    struct Case {
        const char* typed;
        double start, end;
    };
    // The part starts at 50 and lasts 8. With 5 the start stays and the end becomes 55; 20 would
    // end at 70, past the film, so the start goes back to 40; 60 takes the whole film.
    for (const Case& each : {Case{"5", 50, 55}, Case{"20", 40, 60}, Case{"60", 0, 60}}) {
        open({CMTime(50, 1), CMTime(8, 1)});
        screen.tap({222, 685});
        screen.wait(0.4);
        EXPECT_TRUE(screen.shows("Type a number from 1 to 60."));
        // Selects the old number, so that typing replaces it instead of adding to it.
        screen.shortcut('a');
        screen.type(each.typed);
        screen.press(UIKey::Code::enter);
        screen.wait(0.4);
        expect(each.typed, each.start, each.end);
    }
}

TEST_F(Trim, shorterLengthsAreOffered) {
    // Values come in rising order and are shorter than the given length, which itself isn't
    // offered. For 0 and 1 nothing is left.
    const std::pair<int, std::vector<double>> cases[] = {
        {0, {}},
        {1, {}},
        {2, {1}},
        {3, {1, 2}},
        {12, {5, 10}},
        {40, {10, 20, 30}},
        {5, {1, 2}},
        {500, {60, 120, 180, 300}},
        {4000, {900, 1800, 2700, 3600}},
    };
    for (const auto& [length, offered] : cases)
        EXPECT_EQ(TrimViewController::quickDurationValues(length), offered) << length;
}

} // namespace
