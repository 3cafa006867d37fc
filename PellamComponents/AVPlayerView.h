#pragma once

#include "platform/media/AVPlayerLayer.h"
#include "platform/ui/UIView.h"

class AVAsset;
class AVPlayerItem;

// Shows what a player plays.
class AVPlayerView final : public UIView {
public:
    explicit AVPlayerView(const CGRect& frame = {});

    // A new player is on show from the next turn of the main loop on.
    const Ref<AVPlayer>& player() const { return ownPlayer; }
    void setPlayer(const Ref<AVPlayer>& player);
    void showAsset(const Ref<AVAsset>& asset);
    void showPlayerItem(const Ref<AVPlayerItem>& item);

    bool isMuted() const { return muted; }
    void setMuted(bool isMuted);
    void setVideoGravity(AVLayerVideoGravity videoGravity) { film().setVideoGravity(videoGravity); }

    // Both closures are about the item that the player has now: `readyToPlay` hears when it can be seen, and at its end
    // it begins anew.
    std::function<void()> readyToPlay;
    void autoplay();
    void autoloop();
    void stop();

private:
    AVPlayerLayer& film() const { return static_cast<AVPlayerLayer&>(*layer()); }

    Ref<AVPlayer> ownPlayer;
    bool muted = true;
    Token ready, end;
};
