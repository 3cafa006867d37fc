#include "Vantile/video/AVAssetTimeSelector.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/video/AudioWaveformView.h"

#include <algorithm>
#include <cmath>

AVAssetTimeSelector::AVAssetTimeSelector(const CGRect& frame)
    : UIView(frame)
    , assetPreview(make<AssetVideoScrollView>(bounds()))
    , audioWaveform(make<AudioWaveformView>()) {
    addSubview(assetPreview);
    addSubview(audioWaveform);
}

void AVAssetTimeSelector::setAsset(const Ref<AVAsset>& asset) {
    film = asset;
    reload();
}

void AVAssetTimeSelector::setClips(const std::vector<StripSegment>& next) {
    clips = next;
    reload();
}

void AVAssetTimeSelector::setExternalScrollView(const Ref<UIScrollView>& scrollView) {
    externalScrollView = scrollView;
    reload();
}

double AVAssetTimeSelector::totalDuration() const {
    if (clips.empty()) return film ? videoDuration(*film).seconds() : 0;
    double seconds = 0;
    for (const StripSegment& clip : clips)
        seconds += std::max(clip.displaySeconds, 0.0);
    return seconds;
}

double AVAssetTimeSelector::contentWidth() const {
    const auto outside = externalScrollView.lock();
    if (outside && outside->contentSize().width > 0) return outside->contentSize().width;
    return bounds().width() * std::max(totalDuration() / maxDuration, 1.0);
}

std::optional<CMTime> AVAssetTimeSelector::timeAt(double x) const {
    const double duration = totalDuration(), width = contentWidth();
    if (!(duration > 0 && width > 0)) return std::nullopt;
    return CMTime::fromSeconds(duration * std::clamp(x / width, 0.0, 1.0), 1000);
}

std::optional<double> AVAssetTimeSelector::xFor(CMTime time) const {
    const double duration = totalDuration();
    if (!(duration > 0)) return std::nullopt;
    return std::clamp(time.seconds() / duration, 0.0, 1.0) * contentWidth();
}

std::vector<StripSegment> AVAssetTimeSelector::segments() const {
    if (!clips.empty() || !film) return clips;
    return {{film, {CMTime::zero, videoDuration(*film)}, totalDuration()}};
}

void AVAssetTimeSelector::reload() {
    if (externalScrollView.lock()) audioWaveform->load(segments());
    reloadPictures();
}

void AVAssetTimeSelector::reloadPictures() {
    loadedSize = {contentWidth(), bounds().height()};
    assetPreview->setFrame(bounds());
    assetPreview->setSegments(segments(), loadedSize.width);
    layoutContent();
}

void AVAssetTimeSelector::updateTotalContentWidth() {
    constexpr double tolerance = 0.5;
    if (std::abs(contentWidth() - loadedSize.width) > tolerance ||
        std::abs(bounds().height() - loadedSize.height) > tolerance)
        reloadPictures();
}

void AVAssetTimeSelector::layoutContent() {
    constexpr double waveformHeight = 20;
    if (const auto outside = externalScrollView.lock()) {
        assetPreview->setContentInset(outside->contentInset());
        assetPreview->setContentOffset({outside->contentOffset().x, 0});
    }
    audioWaveform->setFrame({0, bounds().height() - waveformHeight, bounds().width(), waveformHeight});
    audioWaveform->updateLayout(assetPreview->contentOffset().x, contentWidth());
}

void AVAssetTimeSelector::layoutSubviews() {
    UIView::layoutSubviews();
    updateTotalContentWidth();
    assetPreview->setFrame(bounds());
    layoutContent();
}
