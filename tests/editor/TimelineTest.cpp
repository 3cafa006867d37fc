#include "Vantile/rendering/PreviewVideoView.h"
#include "Vantile/video/VideoEditorView.h"
#include "platform/foundation/Bundle.h"
#include "platform/media/AVPlayer.h"
#include "platform/media/AVPlayerLayer.h"
#include "tests/editor/EditorTest.h"
#include "tests/media/Ear.h"

#include <QFile>

#include <algorithm>

using namespace Qt::StringLiterals;

// A film behind a page, and when things are seen over it.
class TimelineTest : public EditorTest {
protected:
    void addFilm(double seconds) {
        newFilm(seconds);
        waitFor("its picture", [&] { return film().picture().get() != nullptr; });
    }
    double time() { return page().currentTime->seconds(); }
    AVPlayer& film() {
        return *as<PreviewVideoView>(editor()->baseEditorView->backgroundAssetView.get())->playerLayer->player();
    }
    // The film runs through all colours once.
    double hueOnPage() { return screen.picture(1).pixelColor(195, 120).hueF(); }
    void comeToRest(double hue) {
        waitFor("the frame", [&] { return std::abs(hueOnPage() - hue) < 0.03; });
    }

    // On the frames, clear of the buttons.
    static constexpr CGPoint frames{240, 795};
};

TEST_F(TimelineTest, keysLeadToBothEndsOfTheFilm) {
    addFilm(3);
    screen.press(UIKey::Code::end);
    EXPECT_NEAR(time(), 3, 0.05);
    screen.press(UIKey::Code::home);
    EXPECT_NEAR(time(), 0, 0.01);
    closeEditor();
}

TEST_F(TimelineTest, theFilmPlaysWithWhatLiesOverIt) {
    addFilm(5);
    addText("waves");
    endTyping();
    const auto text = elements()[0];
    const auto isSeen = [&] { return !editor()->baseEditorView->previews->front()->isHidden(); };
    ASSERT_EQ(text->additionalInfo->endTime->seconds(), 3.001);
    screen.save("timeline");
    EXPECT_TRUE(isSeen());

    screen.tap("Play");
    waitFor("it plays", [&] { return time() > 1; });
    EXPECT_TRUE(isSeen());
    screen.tap("Pause");
    const double paused = time();
    screen.wait(0.5);
    EXPECT_EQ(time(), paused);
    comeToRest(paused / 5);
    screen.tap("Play");
    waitFor("it goes on", [&] { return time() > 3.2; });
    EXPECT_FALSE(isSeen());
    waitFor("the end", [&] { return time() == 5; });
    screen.save("timeline-end");
    // Another tool leads away from the end.
    page().currentTime = CMTime(4, 1);
    screen.wait(0.5);
    screen.tap("Play");
    waitFor("it goes on from there", [&] { return time() > 4.1; });
    waitFor("the end again", [&] { return time() == 5; });

    // Back to the start, and again.
    screen.tap("Play");
    screen.wait(0.5);
    EXPECT_EQ(time(), 0.001);
    EXPECT_TRUE(isSeen());
    screen.tap("Play");
    waitFor("it plays again", [&] { return time() > 0.5; });
    screen.tap("More");
    screen.wait(0.5);
}

TEST_F(TimelineTest, thePageGoesByTheSoundOfItsFilm) {
    Ear ear;
    const auto clip = Bundle::main().url(u"evening.mov"_s, {}, u"clips"_s);
    QFile::copy(clip->toLocalFile(), pictures.path("evening.mov"));
    newProject();
    addPhoto("Background", "evening.mov");
    see("Play");
    waitFor("the film", [&] { return film().picture().get() != nullptr; });
    screen.tap("Play");
    waitFor("it plays", [&] { return film().timeControlStatus() == AVPlayerTimeControlStatus::playing; });
    waitFor("a second is heard", [&] {
        ear.listen(0.02);
        return time() > 1;
    });
    EXPECT_GT(ear.loudest(), 0.01);
    const double heard = time();
    screen.wait(0.5);
    EXPECT_NEAR(time(), heard, 0.1) << "the page waits for the sound";
    screen.tap("Pause");
}

TEST_F(TimelineTest, dragWheelAndPinchLeadToAnyMoment) {
    addFilm(14);
    // Two screens for 14 seconds.
    screen.drag(frames, {-195, 0});
    screen.wait(1);
    EXPECT_NEAR(time(), 3.5, 0.3);
    comeToRest(time() / 14);
    EXPECT_TRUE(screen.shows("Play"));
    const double dragged = time();
    screen.wheel(frames, {0, 60});
    screen.wait(1);
    EXPECT_GT(time(), dragged + 0.5);
    comeToRest(time() / 14);

    const double still = time();
    screen.pinch(frames, 4);
    screen.wait(1);
    EXPECT_NEAR(time(), still, 0.01) << "what is under the playhead stays there";
    // The same way is less time now.
    screen.drag(frames, {-100, 0});
    screen.wait(1);
    EXPECT_LT(time() - still, 1.5);
    screen.drag(frames, {380, 0});
    screen.drag(frames, {380, 0});
    screen.drag(frames, {380, 0});
    screen.drag(frames, {380, 0});
    screen.wait(1);
    EXPECT_EQ(time(), 0.001);
}

TEST_F(TimelineTest, itMakesRoomForThePagesAndForTools) {
    addFilm(3);
    screen.tap("Play");
    screen.wait(0.3);
    screen.tap("Pages");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Pause"));
    EXPECT_EQ(film().rate(), 0);
    screen.save("timeline-pages");
    screen.tap("Close");
    screen.wait(0.5);
    see("Play");
    const double height = page().editorFrame->height();
    screen.tap("More");
    screen.wait(0.4);
    screen.tap("Page size");
    screen.wait(0.8);
    EXPECT_FALSE(screen.shows("Play"));
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    see("Play");
    EXPECT_EQ(page().editorFrame->height(), height);

    // Down to the film alone.
    screen.drag({195, 660}, {0, 80});
    screen.wait(0.6);
    EXPECT_GT(page().editorFrame->height(), height + 60);
    screen.save("timeline-small");
    screen.drag({195, 741}, {0, -190});
    screen.wait(0.6);
    EXPECT_LT(page().editorFrame->height(), height - 60);
    screen.save("timeline-large");

    // It goes with the film and comes back with it.
    screen.tap("Undo");
    screen.wait(0.6);
    EXPECT_FALSE(screen.shows("Play"));
    screen.tap("Redo");
    screen.wait(0.6);
    see("Play");
}

TEST_F(TimelineTest, anotherClipLeavesTheTimeUnderThePlayhead) {
    addFilm(9);
    const CGPoint strip{240, 800};
    screen.drag(strip, {-200, 0});
    screen.wait(0.5);
    const double before = time();
    ASSERT_GT(before, 3);
    screen.tap("Add photo or video");
    see("tower.jpg");
    screen.wait(0.5);
    screen.tap("tower.jpg");
    screen.tap("Add");
    waitFor("the clip", [&] { return page().videoClips.size() == 2; });
    screen.wait(0.5);
    EXPECT_EQ(time(), before);
    screen.drag(strip, {-56, 0});
    EXPECT_NEAR(time(), before + 1, 0.2);
    screen.save("timeline-two-clips");
}

// Also without a timeline, which gives way to the pages.
TEST_F(TimelineTest, anotherFilmIsSeenFromItsStart) {
    addFilm(5);
    page().currentTime = CMTime(4, 1);
    comeToRest(0.8);
    screen.tap("Pages");
    screen.wait(0.5);
    pictures.video("sea.mov", 5, {180, 320});
    addPhoto("Background", "sea.mov");
    waitFor("the film", [&] { return time() == 0.001; });
    comeToRest(0);
}

TEST_F(TimelineTest, whatIsPastedIsSeenAtOnce) {
    addFilm(9);
    addText("waves");
    endTyping();
    screen.shortcut('c');
    see("Copied");
    // Within the three seconds of the first one, after them, and where there is no room for three.
    for (const auto& [now, start] : {std::pair(1.0, 0.001), {4.0, 4.0}, {8.0, 6.0}}) {
        const std::size_t before = elements().size();
        page().currentTime = CMTime::fromSeconds(now, 1000);
        screen.wait(0.3);
        screen.shortcut('v');
        waitFor("the text", [&] { return elements().size() > before; });
        screen.wait(0.3);
        EXPECT_NEAR(elements().back()->additionalInfo->startTime->seconds(), start, 0.002) << now;
        EXPECT_NEAR(elements().back()->additionalInfo->endTime->seconds(), start + 3, 0.002) << now;
        EXPECT_NEAR(time(), now, 0.002);
    }
}

TEST_F(TimelineTest, aPageOpensAtTheMomentAtWhichItWasLeft) {
    addFilm(7);
    screen.drag(frames, {-123, 0});
    screen.wait(1);
    const double left = time();
    addText("waves");
    endTyping();
    reopen();
    EXPECT_NEAR(time(), left, 1e-5);
    EXPECT_FALSE(editor()->baseEditorView->previews->front()->isHidden()) << "the text begins at that very moment";
    comeToRest(left / 7);
    // The space bar plays and pauses.
    screen.type(" ");
    waitFor("it plays", [&] { return time() > left + 0.5; });
    screen.type(" ");
    see("Play");
}

TEST_F(TimelineTest, aFilmIsCutAtThePlayheadAndDoubled) {
    addFilm(7);
    const auto choose = [&](const char* entry) {
        screen.openMenu({195, 200});
        screen.wait(0.5);
        screen.save("timeline-menu");
        screen.tap(entry);
        screen.wait(0.6);
    };
    const auto lengths = [&] {
        std::vector<double> all;
        for (int i = 0; i < int(page().videoClips.size()); ++i)
            all.push_back(page().clipTimeRange(i)->end - page().clipTimeRange(i)->start);
        return all;
    };
    screen.drag(frames, {-112, 0});
    screen.wait(1);
    const double cut = time();
    choose("Split");
    ASSERT_EQ(lengths().size(), 2u);
    EXPECT_NEAR(lengths()[0], cut, 0.05);
    EXPECT_NEAR(lengths()[1], 7 - cut, 0.05);
    choose("Duplicate");
    EXPECT_EQ(lengths().size(), 3u);
    screen.save("timeline-cut");
    screen.tap("Undo");
    screen.wait(0.3);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(lengths().size(), 1u);
}

// A strip that had moved without its time would show another clip under the playhead than the one that is deleted.
TEST_F(TimelineTest, keysMoveTheStripOnlyTogetherWithTheTime) {
    addFilm(20);
    const auto timeline = onScreen<VideoEditorView>();
    page().splitClip(CMTime(8, 1));
    for (const auto& [from, to] : {std::pair(10, 10), {19, 8}}) {
        page().currentTime = CMTime(from, 1);
        screen.wait(1);
        const auto isAtJoint = [&] {
            const auto reached = as<UIView>(screen.window().firstResponder());
            return reached && reached->accessibilityLabel() == u"Transitions";
        };
        for (int stop = 0; stop < 30 && !(stop > 0 && isAtJoint()); ++stop)
            screen.press(UIKey::Code::tab);
        ASSERT_TRUE(isAtJoint());
        screen.wait(1);
        EXPECT_NEAR(time(), to, 0.1);
        const CGRect second = *timeline->clipFrame(1);
        const double playhead = timeline->bounds().midX();
        EXPECT_NEAR(playhead, second.minX() + second.width() * (time() - 8) / 12, 3);
    }
}
