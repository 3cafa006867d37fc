/*
 * Plays a film in the layer that backs the view and loops it: when the current item reports its
 * end, the player goes back to zero and plays on. One player lives as long as the view; a new film
 * only swaps the item in it and replaces the observer held in `end`.
 */
#include "OrvaneKit/VideoView2.h"

#include "platform/foundation/NotificationCenter.h"
#include "platform/media/AVPlayer.h"
#include "platform/ui/UITapGestureRecognizer.h"

VideoView2::VideoView2(AVLayerVideoGravity videoGravity, bool isTapEnabled)
    : UIView({}, make<AVPlayerLayer>())
    , player(make<AVPlayer>()) {
    auto& film = static_cast<AVPlayerLayer&>(*layer());
    film.setPlayer(player);
    film.setVideoGravity(videoGravity);
    player->setMuted(true);
    if (isTapEnabled) addGestureRecognizer(make<UITapGestureRecognizer>(this, &VideoView2::tapped));
}

void VideoView2::setVideo(const QUrl& file, bool plays) {
    setVideo(Ref<AVAsset>(make<AVURLAsset>(file)), plays);
}

void VideoView2::setVideo(const Ref<AVAsset>& film, bool plays) {
    const auto item = make<AVPlayerItem>(film);
    player->replaceCurrentItem(item);
    if (plays) player->play();
    // Watching this item alone keeps the end of some other film from restarting this one.
    end = NotificationCenter::default_().addObserver(AVPlayerItem::didPlayToEndTimeNotification,
                                                     weakly(this,
                                                            [](VideoView2& self, const Notification&) {
                                                                self.player->seek(CMTime::zero);
                                                                self.player->play();
                                                            }),
                                                     item);
}

void VideoView2::removeVideo() {
    player->replaceCurrentItem(nullptr);
    end = {};
}

void VideoView2::tapped() {
    // Exactly 1 counts as playing. At a rate of 0.5, set through the public `player`, a tap calls
    // `play` instead of pausing.
    if (player->rate() == 1) {
        player->pause();
    } else {
        player->play();
    }
}
