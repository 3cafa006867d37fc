#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/media/AVPlayerLayer.h"
#include "platform/ui/UIView.h"

class AVAsset;
enum class AVPlayerTimeControlStatus;

// Plays a part of a film without sound, again and again.
class VideoViewInRange : public UIView {
public:
    explicit VideoViewInRange(const CGRect& frame = {});

    const Ref<AVPlayerLayer> playerLayer;

    // At its end the player goes on, until this view leads it back.
    const Ref<AVPlayer>& player() const { return playerLayer->player(); }
    void setPlayer(const Ref<AVPlayer>& player);

    // Begins to play. An end of zero is that of the film.
    virtual void setVideo(const Ref<AVAsset>& film, CMTime start, CMTime end);
    virtual void setRange(CMTime start, CMTime end);
    CMTime startTime() const { return start; }
    CMTime endTime() const { return end; }

    std::function<void(AVPlayerTimeControlStatus)> statusChanged;
    // While the film plays: the time in seconds, and which part of the range has been seen.
    std::function<void(float seconds, float part)> timeObserver;

    void layoutSubviews() override { playerLayer->setFrame(bounds()); }

private:
    void timeIs(CMTime now);

    CMTime start = CMTime::zero, end = CMTime::zero;
    Token ticks, status;
};
