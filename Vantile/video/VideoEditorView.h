#pragma once

#include "Vantile/video/ComponentsViewDataSource.h"
#include "Vantile/video/ComponentsViewDelegate.h"
#include "platform/foundation/CMTime.h"
#include "platform/foundation/Token.h"
#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIScrollView.h"

#include <functional>

class AVAssetTimeSelector;
class AVPlayer;
class ComponentsView;
class EditorModel;
class TimeRulerView;
class UIButton;
class UIPinchGestureRecognizer;

enum class VideoEditorState {
    normal,
    playing,
    // A finger moves the strip.
    selection,
    // A finger moves the end of a bar.
    reschedule,
    finished
};

// The time of a page from left to right: its film, its elements as bars above that, and seconds below. What lies under
// the playhead in the middle is what the page shows.
class VideoEditorView final : public UIView,
                              public UIScrollViewDelegate,
                              public UIGestureRecognizerDelegate,
                              public ComponentsViewDelegate {
public:
    explicit VideoEditorView(const CGRect& frame = {});
    ~VideoEditorView() override;

    // The player shows the page's film.
    void bindModel(const Ref<EditorModel>& page, const Ref<AVPlayer>& player,
                   const Weak<ComponentsViewDataSource>& elements);
    const Ref<AVPlayer>& shownPlayer() const { return player; }
    // Two fingers draw the time out.
    void setAllowsTimelineZoom(bool isAllowed);
    std::function<void()> addClipHandler;

    VideoEditorState state() const { return state_; }
    void togglePlayback();
    void goTo(bool end);
    // For as long as the person is busy elsewhere.
    void pause();

    void layoutSubviews() override;

    void scrollViewDidScroll(UIScrollView&) override;
    void scrollViewWillBeginDragging(UIScrollView&) override;
    void scrollViewDidEndDragging(UIScrollView&, bool willDecelerate) override;
    void scrollViewDidEndDecelerating(UIScrollView&) override;
    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }
    void componentTimingDidBegin() override;
    void componentEdgeDidMove(ComponentView& bar, PullViewPosition edge) override;
    void componentEdgeDidEndMoving(ComponentView& bar, PullViewPosition edge) override;

private:
    void applyState(VideoEditorState next);
    void updatePlayButton();
    void addPressed();

    void reloadAsset();
    void clipsDidChange();
    void layoutTimeline();
    void showTime(CMTime time, bool animated);
    void currentTimeChanged(CMTime time);
    void timelinePinched(UIPinchGestureRecognizer& pinch);
    void focusedElementChanged(const std::optional<QString>& id);

    bool isPlaying() const;
    void playerTimeDidChange(CMTime time);
    // One at a time: of those that come meanwhile, the last is next.
    void seek(CMTime time);

    const Ref<AVAssetTimeSelector> assetBackgroundView;
    const Ref<TimeRulerView> rulerView;
    const Ref<UIScrollView> scrollView;
    const Ref<ComponentsView> componentsView;
    const Ref<UIView> indicatorView;
    const Ref<UIButton> playButton, addButton;
    const Ref<UIPinchGestureRecognizer> timelinePinch;

    Ref<EditorModel> model;
    Weak<ComponentsViewDataSource> dataSource;
    Tokens subscriptions;
    VideoEditorState state_ = VideoEditorState::normal;

    Ref<AVPlayer> player;
    Token timeObserver;
    std::optional<CMTime> pendingSeekTime;
    bool isSeekInProgress = false;

    // So many seconds fit into the width, and did so when two fingers came down.
    double secondsPerScreen = 7, zoomStartSecondsPerScreen = 7;
    // The strip changes under the playhead, and the time stays.
    bool isLayingOut = false;
};
