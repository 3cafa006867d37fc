/*
 * Plays a short clip through a plain player view and through one among declarative views. The
 * player works in real time, so the tests poll with runUntil for a state instead of waiting a
 * fixed time.
 */
#include "PellamComponents/CustomVideoPlayer.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Bundle.h"
#include "platform/media/AVPlayer.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Needs evening.mov in the folder clips of the bundle.
Ref<AVPlayerItem> evening() {
    return make<AVPlayerItem>(*Bundle::main().url(u"evening.mov"_s, {}, u"clips"_s));
}

} // namespace

TEST(PlayerViewTest, aPlayerComesOnShowInTheNextTurn) {
    ScreenDriver screen;
    const auto view = make<AVPlayerView>(CGRect(0, 100, 390, 400));
    screen.window().addSubview(view);
    const auto& film = static_cast<AVPlayerLayer&>(*view->layer());
    EXPECT_EQ(film.videoGravity(), AVLayerVideoGravity::resizeAspectFill);
    view->stop();
    view->showPlayerItem(evening());
    EXPECT_FALSE(film.player());
    // The layer has no player yet at this point, and the setting must still hold once it gets one.
    view->setMuted(false);
    screen.wait(0);
    EXPECT_EQ(film.player(), view->player());
    EXPECT_FALSE(view->player()->isMuted());
    view->setMuted(true);
    EXPECT_TRUE(view->player()->isMuted());

    int ready = 0;
    view->readyToPlay = [&] { ++ready; };
    view->autoplay();
    EXPECT_TRUE(runUntil([&] { return ready == 1; }));
    view->player()->play();
    view->stop();
    EXPECT_EQ(view->player()->rate(), 0);
}

TEST(PlayerViewTest, aFilmAmongDeclarativeViewsBeginsAnewAtItsEnd) {
    ScreenDriver screen;
    const auto player = make<AVPlayer>(evening());
    screen.window().setRootViewController(make<UIHostingController>(CustomVideoPlayer{player}));
    const auto isPlaying = [&] { return player->timeControlStatus() == AVPlayerTimeControlStatus::playing; };
    EXPECT_TRUE(runUntil(isPlaying));
    EXPECT_TRUE(player->isMuted());
    const CMTime end = player->currentItem()->duration();
    // CMTime counts in parts of a second, so timescale / 5 is 0.2 seconds before the end.
    player->seek({end.value - end.timescale / 5, end.timescale});
    // Only a time past 1 proves that the seek is done. Without this step the check below, for a
    // time under 1, could pass before the film ever came to its end.
    EXPECT_TRUE(runUntil([&] { return isPlaying() && player->currentTime().seconds() > 1; }));
    EXPECT_TRUE(runUntil([&] {
        screen.clock().advance(1 / 60.0);
        return player->currentTime().seconds() < 1 && isPlaying();
    }));
}
