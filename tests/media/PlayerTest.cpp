/*
 * Drives an AVPlayer through seeking, playing, looping, changing items and showing its pictures in
 * a layer. Time doesn't pass by itself: the tests move a TestClock, or in one case let an Ear take
 * sound, and then check the player's time. Work that is answered later, such as seeks and new
 * pictures, is awaited with runUntil. Numbered films tell which picture is on show.
 */
#include "platform/foundation/NotificationCenter.h"
#include "platform/layers/draw.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVPlayer.h"
#include "platform/media/AVPlayerLayer.h"
#include "platform/media/SoundOutput.h"
#include "tests/media/Clips.h"
#include "tests/media/Compositors.h"
#include "tests/media/Ear.h"
#include "tests/support/TestClock.h"

#include <QFile>

#include <numbers>

namespace {

// One step of the clock in tests that move it as a display of 60 pictures a second would.
constexpr double display = 1 / 60.0;

class Player : public testing::Test {
protected:
    // Without a sound output the player's time follows the clock alone, so advancing the clock by
    // 0.55 s moves it by just that.
    Player() { SoundOutput::replace(nullptr); }

    // -1 stands for no picture and can't be mistaken for picture 0.
    int shown() const { return player->picture() ? numberOn(player->picture()->pixels()) : -1; }
    CMTime time() const { return player->currentTime(); }

    void seek(CMTime time) {
        // Waits for an answer of true. A seek that is overtaken answers false and would fail here.
        bool hasFinished = false;
        player->seek(time, [&](bool finished) { hasFinished = finished; });
        EXPECT_TRUE(runUntil([&] { return hasFinished; }));
    }
    void play() {
        player->play();
        // The rate changes within the call, but the status becomes playing only later and must be
        // awaited. Tests that advance the clock afterwards rely on this.
        EXPECT_EQ(player->rate(), 1);
        EXPECT_TRUE(runUntil([&] { return player->timeControlStatus() == AVPlayerTimeControlStatus::playing; }));
    }

    // The player is declared last and therefore destroyed first, while the clock and the clips
    // still exist.
    const Clips clips;
    TestClock clock;
    const Ref<AVPlayer> player = make<AVPlayer>();
};

} // namespace

TEST_F(Player, EverySeekIsAnswered) {
    const QUrl film = clips.film("film.mov", 90);
    int finished = 0, overtaken = 0;
    const auto count = [&](bool isFinished) { ++(isFinished ? finished : overtaken); };
    // There is no item yet, so the seek can't succeed. It must still be answered, with false, and
    // only after the call has returned.
    player->seek({1, 1}, count);
    EXPECT_EQ(overtaken, 0) << "answered within the call";
    EXPECT_TRUE(runUntil([&] { return overtaken == 1; }));

    player->replaceCurrentItem(make<AVPlayerItem>(film));
    // All 50 are asked without a pause, so only the last gets there. The other 49 and the one
    // before make 50 overtaken. The last goes to 49 * 37 = 1813, and 1813 % 90 = 13, so picture 13
    // is shown at 13/30 s.
    for (int i = 0; i < 50; ++i)
        player->seek({(i * 37) % 90, 30}, count);
    EXPECT_TRUE(runUntil([&] { return finished == 1 && overtaken == 50; }));
    EXPECT_EQ(shown(), 49 * 37 % 90);
    EXPECT_EQ(time(), CMTime(49 * 37 % 90, 30));

    // Each as soon as the one before is done, as a finger on a strip asks for them.
    for (const int number : {3, 80, 79, 41, 0, 89}) {
        seek({number, 30});
        EXPECT_EQ(shown(), number);
    }

    // A new item overtakes the seek of the old one, which makes 51. The next change makes 52, and
    // the seek in the broken file is number 53. The waiting seeks in between use a callback of
    // their own, so the count of finished ones stays at 1.
    player->seek({1, 1}, count);
    player->replaceCurrentItem(make<AVPlayerItem>(film));
    EXPECT_TRUE(runUntil([&] { return overtaken == 51; }));
    player->seek({2, 1}, count);
    player->replaceCurrentItem(make<AVPlayerItem>(clips.file("broken.mov", "no film")));
    player->seek({1, 1}, count);
    EXPECT_TRUE(runUntil([&] { return overtaken == 53; }));
    EXPECT_EQ(player->status(), AVPlayerStatus::failed);
    EXPECT_TRUE(player->error());
    EXPECT_EQ(finished, 1);
}

TEST_F(Player, TheEndStaysAndIsToldOnce) {
    player->replaceCurrentItem(make<AVPlayerItem>(clips.film("film.mov", 30)));
    int ends = 0;
    // Only this item's notifications are counted. The token keeps the observer in place for as
    // long as it lives.
    const Token token = NotificationCenter::default_().addObserver(
        AVPlayerItem::didPlayToEndTimeNotification, [&](const Notification&) { ++ends; }, player->currentItem().get());
    std::vector<double> times;
    std::vector<double> rates;
    Token observer = player->addPeriodicTimeObserver(CMTime(1, 10), [&](CMTime now) {
        times.push_back(now.seconds());
        rates.push_back(player->rate());
    });
    play();
    // Drops whatever was reported while playback started, so that the counts below begin at time
    // 0.
    times.clear();
    clock.advance(0.55);
    EXPECT_NEAR(time().seconds(), 0.55, 1e-6);
    // Five tenths lie within 0.55 s: 0.1 to 0.5.
    EXPECT_EQ(times.size(), 5u);
    // The clock goes far past the end, but the film is 1 s long. Five more times follow, 0.6 to
    // 1.0, and the last is reported while the rate is still 1; only then does the player pause.
    clock.advance(10);
    EXPECT_EQ(times.size(), 10u);
    EXPECT_EQ(times.back(), 1);
    EXPECT_EQ(rates.back(), 1);
    EXPECT_EQ(time(), player->currentItem()->duration());
    EXPECT_EQ(player->rate(), 0);
    EXPECT_EQ(player->timeControlStatus(), AVPlayerTimeControlStatus::paused);
    EXPECT_TRUE(runUntil([&] { return shown() == 29; }));

    // Playing at the end sets the rate to 1 for a moment and falls back to 0 without a second
    // notification.
    player->play();
    EXPECT_EQ(player->rate(), 1);
    EXPECT_TRUE(runUntil([&] { return player->rate() == 0; }));
    EXPECT_EQ(ends, 1);

    // Giving up the token ends the reports, which the empty list shows after another half second
    // of playing.
    observer = {};
    times.clear();
    seek(CMTime::zero);
    play();
    clock.advance(0.5);
    EXPECT_TRUE(times.empty());
    player->pause();
    clock.advance(0.5);
    EXPECT_NEAR(time().seconds(), 0.5, 1e-6);
}

// As clips in collages do it: whoever watches the time leads it back.
TEST_F(Player, RangesLoopAlsoAtTheEndOfTheFile) {
    const QUrl film = clips.film("film.mov", 30);
    // With this setting the player doesn't pause at the end of the file, so the rate stays 1 and
    // the seek back leads straight on. The second range, which ends at 1 s with the file, depends
    // on it.
    player->actionAtItemEnd = AVPlayerActionAtItemEnd::none;
    for (const CMTime end : {CMTime(8, 10), CMTime(1, 1)}) {
        player->replaceCurrentItem(make<AVPlayerItem>(film));
        const CMTime start(4, 10);
        int loops = 0;
        const Token observer = player->addPeriodicTimeObserver(CMTime(1, 100), [&](CMTime now) {
            // The observer may also be called while the player stands still, during the first
            // seek, and must not count that as a loop.
            if (now < end || player->rate() == 0) return;
            // The clock moves by one display step at a time, so the end may be noticed at most one
            // step late. The extra hundredth is for rounding.
            EXPECT_LT((now - end).seconds(), display * 1.01);
            player->seek(start, [&](bool) { ++loops; });
        });
        seek(start);
        player->play();
        EXPECT_TRUE(runUntil([&] {
            clock.advance(display);
            return loops == 3;
        }));
        EXPECT_EQ(player->rate(), 1);
    }
}

// A beep starts with picture 30. However the clock runs, that picture is on show when it reaches the ears.
TEST_F(Player, PicturesFollowTheSound) {
    Ear ear;
    const auto composition = make<AVMutableComposition>();
    const auto film = make<AVURLAsset>(clips.film("film.mov", 90));
    const auto beep = make<AVURLAsset>(clips.sound(
        "beep.wav", 3, [](double time) { return time < 1 ? 0 : std::sin(2 * std::numbers::pi * 1000 * time); }));
    for (const auto& asset : {film, beep}) {
        const Ref<AVAssetTrack> source = asset->tracks()[0];
        composition->addMutableTrack(source->mediaType())->insertTimeRange(source->timeRange(), *source, CMTime::zero);
    }
    player->replaceCurrentItem(make<AVPlayerItem>(composition));
    seek({1, 2});
    play();
    clock.advance(5);
    // The clock has moved 5 s, but no sound has been taken yet. While there is sound, the time
    // follows what was heard, so it still stands at the start.
    EXPECT_EQ(time(), CMTime(1, 2)) << "ahead of the sound";
    // Listens a millisecond at a time until the beep comes through. It starts at 1 s in the sound,
    // and the player's time must be there as well, within 2 ms.
    while (ear.samples.empty() || std::abs(ear.samples.back()) < 0.1)
        ear.listen(0.001);
    EXPECT_NEAR(time().seconds(), 1, 0.002);
    EXPECT_TRUE(runUntil([&] {
        clock.advance(display);
        return shown() == 30;
    }));
    // The ear takes nothing more, so another second on the clock must not change the picture.
    clock.advance(1);
    EXPECT_EQ(shown(), 30);

    // Silence without a click, and time goes on by itself.
    player->setMuted(true);
    ear.listen(0.1);
    // The beep itself changes by up to 2 * pi * 1000 / 48000 = 0.13 per sample. A limit of 0.15
    // lets it fade out but shows a sudden cut from a high sample to 0.
    for (std::size_t i = ear.samples.size() - 4800; i < ear.samples.size(); ++i)
        EXPECT_LT(std::abs(ear.samples[i] - ear.samples[i - 1]), 0.15);
    EXPECT_EQ(ear.samples.back(), 0);
    // Once muted, the clock leads again, from where the sound stopped: 1 + 0.5 = 1.5 s. The 0.1 s
    // listened to after muting doesn't count.
    clock.advance(0.5);
    EXPECT_NEAR(time().seconds(), 1.5, 0.003);
}

TEST_F(Player, AFilmThatIsPutTogetherAnewIsSeenAtOnce) {
    const auto film = make<AVURLAsset>(clips.film("film.mov", 90));
    const auto item = make<AVPlayerItem>(film);
    player->replaceCurrentItem(item);
    seek({2, 1});
    EXPECT_EQ(shown(), 60);
    const auto composition = make<AVMutableVideoComposition>();
    composition->renderSize = {640, 180};
    composition->customVideoCompositorClass = [] { return make<SideBySideCompositor>(); };
    const CMPersistentTrackID track = videoTrack(*film)->trackID();
    composition->instructions = {make<SideBySide>(CMTimeRange{CMTime::zero, {3, 1}}, std::vector{track, track})};
    // The item is already on show and the player stands still. The new composition must bring a
    // new picture without a seek, at the same time and with the same number.
    item->videoComposition = composition;
    EXPECT_TRUE(runUntil([&] { return player->picture()->width() == 640; }));
    EXPECT_EQ(numberOn(player->picture()->pixels().copy(320, 0, 320, 180)), 60);
    EXPECT_EQ(time(), CMTime(2, 1));
}

TEST_F(Player, AFilmThatChangesAllTheTimeIsSeen) {
    const auto film = make<AVURLAsset>(clips.film("film.mov", 90));
    player->replaceCurrentItem(make<AVPlayerItem>(film));
    int changes = 0;
    EXPECT_TRUE(runUntil([&] {
        // As soon as an item is ready it is replaced by the next, so none is left to play in
        // peace. Pictures must get through all the same; a number above 1 shows that more than the
        // start of the film was seen.
        if (player->status() == AVPlayerStatus::readyToPlay) {
            player->replaceCurrentItem(make<AVPlayerItem>(film));
            player->seek({++changes % 90, 30});
        }
        return shown() > 1;
    }));
    player->replaceCurrentItem(make<AVPlayerItem>(film));
    seek({80, 30});
    EXPECT_EQ(shown(), 80) << "in the end its own picture";
}

TEST_F(Player, AFileThatIsReplacedPlaysOn) {
    const QUrl film = clips.film("film.mov", 60);
    player->replaceCurrentItem(make<AVPlayerItem>(film));
    play();
    clock.advance(0.1);
    // The name now leads to a file that is no film. The player must go on with the one it opened:
    // it finds picture 50, and a further second takes it past the end at 2 s, where it stops
    // without an error.
    QFile::remove(film.toLocalFile());
    clips.file("film.mov", "something else");
    seek({50, 30});
    EXPECT_EQ(shown(), 50);
    clock.advance(1);
    EXPECT_EQ(player->rate(), 0);
    EXPECT_FALSE(player->error());
}

TEST_F(Player, ItsLayerIsPartOfEveryPicture) {
    const auto layer = make<AVPlayerLayer>(player);
    layer->setFrame({0, 0, 90, 90});
    player->replaceCurrentItem(make<AVPlayerItem>(clips.film("film.mov", 30)));
    seek({21, 30});
    const auto drawn = [&] {
        QImage image(90, 90, QImage::Format_ARGB32_Premultiplied);
        draw(snapshot(*layer), 0, image, 1, layer->bounds());
        return image;
    };
    EXPECT_EQ(numberOn(drawn()), 21);
    // The film is fitted into the square: 320x180 becomes 90 wide and about 51 high. Row 10 lies
    // in the empty band above it, which stays transparent.
    EXPECT_EQ(qAlpha(drawn().pixel(45, 10)), 0);

    layer->setVideoGravity(AVLayerVideoGravity::resizeAspectFill);
    EXPECT_EQ(qAlpha(drawn().pixel(45, 10)), 255);
    // The middle of the film fills it; its sides are cut off.
    const QImage whole = player->picture()
                             ->pixels()
                             .copy(70, 0, 180, 180)
                             .scaled(90, 90, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    // Scaling may be done differently in the two ways, hence the wide tolerance. It still tells
    // light from dark.
    for (int x = 4; x < 90; x += 9)
        EXPECT_NEAR(qGray(drawn().pixel(x, 45)), qGray(whole.pixel(x, 45)), 40) << x;

    // A still in its place may have another shape, and is seen whole then.
    const Ref<CGImage> film = layer->contents();
    const auto square = make<CGImage>(whole);
    layer->setContents(square);
    EXPECT_EQ(layer->contentsRect(), CGRect(0, 0, 1, 1));
    layer->setContents(film);

    // Between two items there is no gap, and afterwards nothing.
    player->replaceCurrentItem(make<AVPlayerItem>(clips.url("film.mov")));
    EXPECT_TRUE(layer->contents());
    player->replaceCurrentItem(nullptr);
    EXPECT_FALSE(layer->contents());
}

TEST_F(Player, PicturesAreAsLargeAsTheyAreSeen) {
    const auto layer = make<AVPlayerLayer>(player);
    const auto window = make<CALayer>(), canvas = make<CALayer>();
    layer->setFrame({0, 0, 90, 50});
    canvas->addSublayer(layer);
    window->addSublayer(canvas);
    player->replaceCurrentItem(make<AVPlayerItem>(clips.film("film.mov", 30, 30, {960, 540})));
    seek({21, 30});
    // The layer is only 90 wide, so half the film's width of 960 is enough.
    EXPECT_EQ(player->picture()->width(), 480);
    EXPECT_EQ(shown(), 21);
    // The scale is set on the layer above, not on the player's own. Seen through it the layer is
    // 92 * 4 = 368 wide, and the picture must come in full size, again number 21, although the
    // player isn't playing.
    canvas->setTransform(CATransform3D::scale(4, 4, 1));
    layer->setFrame({0, 0, 92, 50});
    EXPECT_TRUE(runUntil([&] { return player->picture()->width() == 960; }));
    EXPECT_EQ(shown(), 21);
}
