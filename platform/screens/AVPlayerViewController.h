#pragma once

#include "platform/media/AVPlayer.h"
#include "platform/media/AVPlayerLayer.h"
#include "platform/ui/UIViewController.h"

class PlayerControls;
class UIButton;

// Shows a player, with a bar to play, scrub and mute, which leaves by itself while the film plays. As a part of a
// screen it fills its view, and the bar comes with a tap; presented it takes the whole screen and can be closed.
class AVPlayerViewController final : public UIViewController {
public:
    AVPlayerViewController();

    const Ref<AVPlayer>& player() const { return film->player(); }
    void setPlayer(const Ref<AVPlayer>& player);

    void viewWillAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;
    bool canBecomeFirstResponder() const override { return true; }

protected:
    void loadView() override;

private:
    void tapped();
    void showControls(bool areShown);
    void hideControlsSoon();

    const Ref<AVPlayerLayer> film;
    const Ref<PlayerControls> controls;
    const Ref<UIButton> closeButton;
    bool areControlsShown = false;
    Token playing;
    DispatchWorkItem hiding;
};
