/*
 * Shows a player in a layer and reports on its current item. `setPlayer` keeps the player at once
 * and gives it to the layer in a later turn of the main queue; `setMuted` and `stop` act on the
 * layer's player, `autoplay` and `autoloop` on the kept one. Both observers belong to the item
 * current at the call, so they must be set again after a new player.
 */
#include "PellamComponents/AVPlayerView.h"

#include "OrvaneKit/Callback.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/media/AVPlayer.h"

AVPlayerView::AVPlayerView(const CGRect& frame)
    : UIView(frame, make<AVPlayerLayer>()) {
    setVideoGravity(AVLayerVideoGravity::resizeAspectFill);
}

void AVPlayerView::setPlayer(const Ref<AVPlayer>& player) {
    ownPlayer = player;
    DispatchQueue::main().async([self = Ref(this)] {
        // Reads the player when its turn comes, so after several calls the last one is shown.
        self->film().setPlayer(self->ownPlayer);
        // `setMuted` may have found no player, or the old one, so the setting is applied again.
        self->setMuted(self->muted);
    });
}

void AVPlayerView::showAsset(const Ref<AVAsset>& asset) {
    showPlayerItem(make<AVPlayerItem>(asset));
}

void AVPlayerView::showPlayerItem(const Ref<AVPlayerItem>& item) {
    setPlayer(make<AVPlayer>(item));
}

void AVPlayerView::setMuted(bool isMuted) {
    muted = isMuted;
    if (const auto& shown = film().player()) shown->setMuted(muted);
}

void AVPlayerView::autoplay() {
    if (!ownPlayer) return;
    ready = NotificationCenter::default_().addObserver(
        AVPlayerItem::newAccessLogEntryNotification,
        weakly(this, [](AVPlayerView& self, const Notification&) { tell(self.readyToPlay); }),
        ownPlayer->currentItem().get());
}

void AVPlayerView::autoloop() {
    if (!ownPlayer) return;
    end = NotificationCenter::default_().addObserver(AVPlayerItem::didPlayToEndTimeNotification,
                                                     weakly(this,
                                                            [](AVPlayerView& self, const Notification&) {
                                                                // The player may have been taken away since.
                                                                if (!self.ownPlayer) return;
                                                                self.ownPlayer->seek(CMTime::zero);
                                                                self.ownPlayer->play();
                                                            }),
                                                     ownPlayer->currentItem().get());
}

void AVPlayerView::stop() {
    if (const auto& shown = film().player()) shown->pause();
}
