#include "PellamComponents/CustomVideoPlayer.h"

#include "platform/media/AVPlayer.h"

Ref<AVPlayerView> CustomVideoPlayer::makeUIView() const {
    const auto view = make<AVPlayerView>();
    view->setMuted(mute);
    view->setVideoGravity(videoGravity);
    view->setPlayer(player);
    if (autoplay) {
        // It must not be heard before the view has it.
        player->setMuted(mute);
        player->seek(CMTime::zero);
        player->play();
        view->autoplay();
    }
    if (autoloop) view->autoloop();
    return view;
}
