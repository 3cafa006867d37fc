#pragma once

#include "platform/media/AVPlayerLayer.h"
#include "platform/ui/UIViewController.h"

class AVPlayer;

// Plays a short film without sound behind everything else.
class MovieViewController : public UIViewController {
public:
    void viewWillAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;

protected:
    AVLayerVideoGravity prefferedVideoGravity = AVLayerVideoGravity::resizeAspectFill;

    // A film of the program, behind the contents of `container` or of the whole screen. Without one nothing happens.
    void playVideo(const QString& name, bool isInfinite, const Ref<UIView>& container = nullptr);

private:
    Ref<AVPlayer> avPlayer;
    Token end;
};
