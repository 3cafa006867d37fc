#pragma once

#include "Vantile/video/VideoTrimView.h"
#include "platform/ui/UIViewController.h"

#include <QUrl>

class AVPlayerView;
class NonKeyboardHostingController;
class SliderTitleModel;
class TutorialView;

// Where a person chooses the part of a film that is to stay. The film itself remains as it is.
class TrimViewController final : public UIViewController, public VideoTrimViewDelegate {
public:
    explicit TrimViewController(const QUrl& url, const std::optional<CMTimeRange>& initialRange = {});
    ~TrimViewController() override;

    // Hears of the chosen part, and closes the screen.
    std::function<void(const QUrl& url, const CMTimeRange& range)> saveHandler;

    void viewDidAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

    // Up to four lengths below this one, in whole seconds.
    static std::vector<double> quickDurationValues(int seconds);

protected:
    void viewDidLoad() override;

private:
    void trimRangeChanged() override { updateDurationTitle(); }
    CMTimeRange range() const;
    void updateDurationTitle();
    void toggleTrimLock();
    void presentDurationEntry();
    void applyEnteredDuration(double seconds);
    void showMaxDurationTutorial();
    void saveTrim();

    const QUrl url;
    const Ref<AVAsset> asset;
    const std::optional<CMTimeRange> initialRange;
    const Ref<AVPlayerView> playerView;
    const Ref<VideoTrimView> videoTrimView;
    const Ref<SliderTitleModel> sliderTitleModel;
    Ref<NonKeyboardHostingController> titleHost;
    Weak<TutorialView> tutorialView;
};
