#pragma once

#include "platform/media/AVPlayer.h"
#include "platform/ui/UIView.h"

class UIButton;
class UILabel;
class UISlider;

// The bar below a film: play or pause, the way through the film, the time, the sound.
class PlayerControls final : public UIView {
public:
    static constexpr double height = 52;

    PlayerControls();

    void setPlayer(const Ref<AVPlayer>& player);
    // What the button does; at the end of the film it begins again.
    void playOrPause();
    void skip(double seconds);
    bool isScrubbing() const { return scrubbing; }

    void layoutSubviews() override;

private:
    void update();
    void scrub();
    void endScrubbing();
    void seekToThumb();

    const Ref<UIButton> playButton, muteButton;
    const Ref<UISlider> slider;
    const Ref<UILabel> timeLabel;

    Ref<AVPlayer> player;
    Tokens changes;
    // The film follows the thumb, one seek after the other.
    bool scrubbing = false;
    bool isSeeking = false;
    bool wasPlaying = false;
};
