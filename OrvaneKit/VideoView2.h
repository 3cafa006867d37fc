#pragma once

#include "platform/media/AVPlayerLayer.h"
#include "platform/ui/UIView.h"

class AVAsset;

// Shows one film without sound, again and again. A tap stops it and lets it go on.
class VideoView2 final : public UIView {
public:
    explicit VideoView2(AVLayerVideoGravity videoGravity = AVLayerVideoGravity::resizeAspectFill,
                        bool isTapEnabled = true);

    // To mute, seek and watch.
    const Ref<AVPlayer> player;

    // The first picture shows also if it does not play yet.
    void setVideo(const QUrl& file, bool plays);
    void setVideo(const Ref<AVAsset>& film, bool plays);
    void removeVideo();

private:
    void tapped();

    Token end;
};
