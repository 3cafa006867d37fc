/*
 * Checks the timeline's strip of clips with their sound, and the ruler below it. Timeline joins
 * the two to one scroll view: show() sets clips and scale, and each scroll is passed on to both.
 * The views are judged mostly by screenshots, taken at two pixels a point, in which bright pixels
 * are counted or searched for. Positions on the screen therefore depend on the scroll offset, so
 * tests set it before they measure.
 */
#include "Vantile/video/AVAssetTimeSelector.h"
#include "Vantile/video/TimeRulerView.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/ui/UIViewController.h"
#include "tests/media/Clips.h"
#include "tests/support/ScreenDriver.h"

#include <cmath>

namespace {

constexpr double width = 390, top = 100, height = 46, pixelsPerSecond = 60;

// Pictures, sound and seconds under a scroll view.
class Timeline final : public UIViewController, public UIScrollViewDelegate {
public:
    Timeline() {
        scrollView->delegate = this;
        scrollView->showsHorizontalScrollIndicator = false;
        // Half a width of inset on both sides lets the first and the last moment be scrolled to
        // the middle.
        scrollView->setContentInset({0, width / 2, 0, width / 2});
        strip->setExternalScrollView(scrollView);
        // The scroll view goes in last and so lies on top, where it gets the touches meant for the
        // strip under it.
        for (const Ref<UIView>& part : std::initializer_list<Ref<UIView>>{strip, ruler, scrollView})
            view()->addSubview(part);
    }

    // The clips go in first, because the strip then tells the total duration, from which the
    // scroll width and the ruler are set. Six seconds at 60 points make a width of 360.
    void show(const std::vector<StripSegment>& clips, double scale = pixelsPerSecond) {
        strip->setClips(clips);
        const double seconds = strip->totalDuration();
        scrollView->setContentSize({seconds * scale, height});
        strip->updateTotalContentWidth();
        ruler->setDuration(seconds);
        ruler->setPixelsPerSecond(scale);
    }
    // Brings a moment to the middle: for 3.4 the offset is 3.4 × 60 - 195 = 9. It counts with the
    // usual scale, so it doesn't fit a show() with another one.
    void moveTo(double second) { scrollView->setContentOffset({second * pixelsPerSecond - width / 2, 0}); }

    // The strip and the ruler are not inside the scroll view and don't move with it, so they have
    // to be told of each change.
    void scrollViewDidScroll(UIScrollView&) override {
        strip->layoutContent();
        ruler->setContentOffsetX(scrollView->contentOffset().x);
    }

    const Ref<UIScrollView> scrollView = make<UIScrollView>(CGRect(0, top, width, height));
    const Ref<AVAssetTimeSelector> strip = make<AVAssetTimeSelector>(CGRect(0, top, width, height));
    const Ref<TimeRulerView> ruler = make<TimeRulerView>(CGRect(0, top + height + 1, width, 16));
};

class TimelineStrip : public testing::Test {
protected:
    TimelineStrip() { screen.window().setRootViewController(timeline); }
    ~TimelineStrip() override { ThumbnailStore::clearCache(); }

    // Loud in its second second, and half as loud in its fourth.
    Ref<AVURLAsset> filmWithSound(const QString& name) {
        // Pictures and sound are made as two files, laid side by side in a composition and
        // exported as one. The sources have a prefix in their names, so the export doesn't meet a
        // file of its own name.
        const auto composition = make<AVMutableComposition>();
        const auto film = make<AVURLAsset>(clips.film("pictures " + name, 6 * 30, 30, {90, 160}));
        const auto sound = make<AVURLAsset>(clips.sound("sound " + name, 6, [](double time) {
            const int second = int(time);
            return (second == 1 ? 0.8 : second == 3 ? 0.4 : 0) * std::sin(time * 2000);
        }));
        const CMTimeRange whole{CMTime::zero, {6, 1}};
        composition->addMutableTrack(AVMediaType::video)->insertTimeRange(whole, *videoTrack(*film), CMTime::zero);
        composition->addMutableTrack(AVMediaType::audio)->insertTimeRange(whole, *audioTrack(*sound), CMTime::zero);
        const auto session = AVAssetExportSession::create(composition, AVAssetExportPreset::highestQuality);
        session->outputURL = clips.url(name);
        // An ASSERT can't stand here, since it returns without a value and this function has to
        // return one.
        EXPECT_EQ(run(session), AVAssetExportSessionStatus::completed);
        return make<AVURLAsset>(session->outputURL);
    }

    static bool isBright(const QImage& picture, int x, int y) { return qGray(picture.pixel(x, y)) > 40; }

    // In points.
    double heightOfSound(double second) {
        // The short wait lets a changed offset be drawn. Then one column of pixels is looked at
        // over the lowest 20 points, rows 252 to 291, and the bright ones are halved into points.
        // With the offset at 9, second 1.5 is column 2 × (90 - 9) = 162. The moment has to be on
        // the screen.
        screen.wait(0.05);
        const QImage picture = screen.picture(2);
        const int x = int(2 * (second * pixelsPerSecond - timeline->scrollView->contentOffset().x));
        int bright = 0;
        for (int y = int(2 * (top + height - 20)); y < int(2 * (top + height)); ++y)
            bright += isBright(picture, x, y);
        return bright / 2.0;
    }

    const Clips clips;
    ScreenDriver screen;
    const Ref<Timeline> timeline = make<Timeline>();
};

} // namespace

TEST_F(TimelineStrip, TheRulerTellsTheTimeOnlyWhereThePlayheadIsSeen) {
    timeline->ruler->setDuration(60);
    timeline->ruler->setPixelsPerSecond(50);
    timeline->ruler->setContentOffsetX(1000);
    const auto withPlayheadAt = [&](double x) {
        timeline->ruler->setPlayhead(x);
        return screen.picture(2);
    };
    // The picture to compare with has its playhead far off to the left. One far off to the right
    // must look the same, and one at 100 must not.
    const QImage without = withPlayheadAt(-500);
    EXPECT_EQ(withPlayheadAt(5000), without);
    EXPECT_NE(withPlayheadAt(100), without);
}

// Tones of 100 % stand in the film's second second, and of 50 % in its fourth. The band is 20 high, at the lower edge.
TEST_F(TimelineStrip, ClipsLieOverTheirSound) {
    const auto film = filmWithSound("film.mov"), silent = make<AVURLAsset>(clips.film("silent.mov", 60, 30, {90, 160}));
    const CMTimeRange whole{CMTime::zero, {6, 1}};
    // Three clips of 6, 2 and 2 seconds, with cuts at 6 and 8 and the end at 10. The second one
    // plays one second of film, from 3 to 4, at half speed.
    timeline->show({{film, whole, 6}, {film, {{3, 1}, {1, 1}}, 2}, {silent, {CMTime::zero, {2, 1}}, 2}});
    timeline->moveTo(3.4);
    // The sound is read in the background, so the first measurement has to wait until some of it
    // shows.
    EXPECT_TRUE(runUntil([&] { return heightOfSound(1.5) > 1; }));
    screen.save("timeline-strip");
    // What is bright now is sound.
    timeline->strip->subviews().front()->setHidden(true);
    // Heights go by the loudest part of the clip: 0.8 reaches 18, and 0.4 reaches half of that, 9.
    // Silence in a film with sound leaves about 1.
    struct Case {
        const char* what;
        double second, height;
    };
    const Case cases[] = {
        {"before the tone", 0.5, 1},
        {"the loudest part fills the band", 1.5, 18},
        {"after it", 2.5, 1},
        {"half as loud", 3.5, 9},
    };
    for (const Case& each : cases)
        EXPECT_NEAR(heightOfSound(each.second), each.height, 1) << each.what;

    // The offset is now 285, which shows the seconds from 4.75 to 11.25, so that all of the
    // following moments are on the screen. Second 7 is the quieter tone of 0.4, yet it reaches 18,
    // as it is the loudest in its own clip.
    timeline->moveTo(8);
    EXPECT_NEAR(heightOfSound(7), 18, 1) << "each clip is as loud as it can be, and slow ones are longer";
    EXPECT_LT(heightOfSound(6.02), 9) << "a cut parts them";
    EXPECT_NEAR(heightOfSound(9), 1, 1) << "without sound";
    EXPECT_EQ(heightOfSound(10.5), 0) << "behind the end";

    timeline->show({{silent, {CMTime::zero, {2, 1}}, 2}});
    timeline->moveTo(1);
    EXPECT_EQ(heightOfSound(1.5), 0) << "no clip has any";
    // Unlike the first time, nothing waits for the sound here except the short pause in
    // heightOfSound().
    timeline->show({{film, whole, 6}});
    EXPECT_NEAR(heightOfSound(1.5), 18, 1) << "there at once, because it was read before";
}

TEST_F(TimelineStrip, PlacesAreTimesOfAllClips) {
    const auto film = make<AVURLAsset>(clips.film("film.mov", 60, 30, {90, 160}));
    // Without clips there is neither a time for a place nor a place for a time.
    EXPECT_FALSE(timeline->strip->timeAt(10));
    EXPECT_FALSE(timeline->strip->xFor({1, 1}));
    const CMTimeRange part{CMTime::zero, {1, 1}};
    // A negative duration counts as nothing: 2.5 + 0 + 4 = 6.5 seconds, or 650 points at this
    // scale. Places and times beyond either end are held to that end, so 1000 gives 6.5 seconds
    // and second 45 gives 650.
    timeline->show({{film, part, 2.5}, {film, part, -1}, {film, part, 4}}, 100);
    const auto& strip = *timeline->strip;
    EXPECT_EQ(strip.totalDuration(), 6.5);
    EXPECT_EQ(strip.timeAt(300), CMTime(3, 1));
    EXPECT_EQ(strip.timeAt(-10), CMTime::zero);
    EXPECT_EQ(strip.timeAt(1000), CMTime(6500, 1000));
    EXPECT_EQ(strip.xFor({4, 1}), 400);
    EXPECT_EQ(strip.xFor({45, 1}), 650);
}

TEST_F(TimelineStrip, TheRulerHasRoomBetweenItsTicks) {
    const auto film = make<AVURLAsset>(clips.film("film.mov", 60, 30, {90, 160}));
    struct Case {
        double pixelsPerSecond, apart;
    };
    // The steps in time are 0.1, 0.2, 0.5, 1 and 1 second: at 50 points a second, 25 points are
    // half a second.
    for (const Case& each : {Case{200, 20}, {100, 20}, {50, 25}, {25, 25}, {10, 10}}) {
        // Two seconds of film are stretched over 60, so even at 10 points a second the content is
        // 600 wide, more than the screen.
        timeline->show({{film, {CMTime::zero, {2, 1}}, 60}}, each.pixelsPerSecond);
        // The first tick lies at the left side.
        timeline->scrollView->setContentOffset({0, 0});
        screen.wait(0.1);
        const QImage picture = screen.picture(2);
        std::vector<double> ticks;
        // Starting at pixel 4 leaves out the tick at the left edge. The row read lies one point
        // below the ruler's top, and a tick counts where dark turns to bright, so a wide one isn't
        // counted twice.
        for (int x = 4; x < 200; ++x) {
            const int y = 2 * int(top + height + 2);
            if (isBright(picture, x, y) && !isBright(picture, x - 1, y)) ticks.push_back(x / 2.0);
        }
        ASSERT_GE(ticks.size(), 3u) << each.pixelsPerSecond;
        // Measuring across two gaps halves the error that comes from ticks falling on whole
        // pixels.
        EXPECT_NEAR(ticks[2] - ticks[0], 2 * each.apart, 1) << each.pixelsPerSecond;
    }
}
