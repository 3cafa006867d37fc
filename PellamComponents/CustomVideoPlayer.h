#pragma once

#include "PellamComponents/AVPlayerView.h"
#include "platform/declarative/Representable.h"

// A film among declarative views. Only `mute` may change later.
struct CustomVideoPlayer {
    Ref<AVPlayer> player;
    bool mute = true;
    bool autoplay = true;
    bool autoloop = true;
    AVLayerVideoGravity videoGravity = AVLayerVideoGravity::resizeAspectFill;

    Ref<AVPlayerView> makeUIView() const;
    void updateUIView(AVPlayerView& view) const { view.setMuted(mute); }
};
