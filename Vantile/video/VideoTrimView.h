#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Token.h"
#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIView.h"

#include <array>

class AVAsset;
class AVAssetTimeSelector;
class AVPlayer;
class TouchDownPanGestureRecognizer;
class UIButton;
class UIImageView;
class UILabel;
struct UIKey;

class VideoTrimViewDelegate {
public:
    // The chosen part may be another one, or the film has gone on.
    virtual void trimRangeChanged() {}

protected:
    ~VideoTrimViewDelegate() = default;
};

// A film under a frame, whose sides a person drags around the part that is to stay. The middle of the frame moves the
// part as a whole, and any other place leads to that moment. The button plays the part.
class VideoTrimView final : public UIView, public UIGestureRecognizerDelegate {
public:
    static constexpr double height = 128;

    explicit VideoTrimView(const CGRect& frame = {});
    ~VideoTrimView() override;

    Weak<VideoTrimViewDelegate> delegate;

    // The part begins at the film's start, and is as long as a clip may be.
    void setAsset(const Ref<AVAsset>& asset);
    void setPlayer(const Ref<AVPlayer>& player);

    CMTime startTime() const { return start; }
    CMTime endTime() const { return end; }
    // The film shows where the part begins.
    void setRange(const CMTimeRange& range);

    // The part keeps its length.
    bool lockTrimming() const { return isLocked; }
    void setLockTrimming(bool isLocked);

    void playOrPause();
    void stop();
    // Arrows move what was taken hold of last by a picture, with Shift by a second.
    bool takeKey(const UIKey& key);

    void layoutSubviews() override;

private:
    enum class Handle { none, start, end, center };
    class Stop;

    bool shouldReceiveTouch(const UIGestureRecognizer&, const UITouch& touch) override;
    void panned(TouchDownPanGestureRecognizer& pan);
    Handle handleAt(CGPoint place) const;
    // Where the film is to be shown, in the strip.
    double drag(Handle handle, double distance, double touched);
    void moveTime(Handle handle, CMTime time);

    void refreshControls();
    void layOutTrim();
    void timeUpdated(CMTime time);
    void showPlayhead();
    void finish();

    const Ref<UIView> backgroundView;
    const Ref<UIButton> actionButton;
    const Ref<UIView> trimPlaceholder;
    const Ref<AVAssetTimeSelector> assetBackgroundView;
    const Ref<UIView> leftDimmerView, rightDimmerView;
    const Ref<UIImageView> dragImageView, trimImageView;
    const Ref<UIView> indicatorView;
    const Ref<UILabel> timeLabel, durationLabel;

    Ref<AVPlayer> player;
    Token timeObserver, endObserver;
    CMTime start = CMTime::zero, end = CMTime::zero, shown = CMTime::zero;
    Handle dragged = Handle::none, latest = Handle::end;
    CMTimeRange partBefore;
    // Where the Tab key comes by: both ends, and the part between them.
    std::array<Ref<Stop>, 3> stops;
    bool isPlaying = false, isFinished = false, isLocked = false;
};
