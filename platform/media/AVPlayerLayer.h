#pragma once

#include "platform/layers/CALayer.h"

class AVPlayer;

enum class AVLayerVideoGravity { resizeAspect, resizeAspectFill, resize };

// Shows what a player plays, also in pictures that are taken of the tree. The film lies in the bounds as `videoGravity`
// says; the gravity of the layer's contents belongs to it.
class AVPlayerLayer final : public CALayer {
public:
    explicit AVPlayerLayer(const Ref<AVPlayer>& player = nullptr);
    ~AVPlayerLayer() override;

    const Ref<AVPlayer>& player() const { return player_; }
    void setPlayer(const Ref<AVPlayer>& player);

    AVLayerVideoGravity videoGravity() const { return gravity; }
    void setVideoGravity(AVLayerVideoGravity videoGravity);

    void setBounds(const CGRect& bounds) override;
    // A picture in the place of the film, until that has one. It may have another shape.
    void setContents(const Ref<CGImage>& contents);

private:
    void layOut();
    double shownSide(const CGRect& part) const;

    Ref<AVPlayer> player_;
    AVLayerVideoGravity gravity = AVLayerVideoGravity::resizeAspect;
    Token pictures;
};
