#include "Vantile/video/AVAssetTimeSelector.h"

#include "PellamFoundation/media/Assets.h"

#include <algorithm>
#include <cmath>

AVAssetTimeSelector::AVAssetTimeSelector(const CGRect& frame)
    : UIView(frame)
    , assetPreview(make<AssetVideoScrollView>(bounds())) {
    addSubview(assetPreview);
}

void AVAssetTimeSelector::setAsset(const Ref<AVAsset>& asset) {
    film = asset;
    reload();
}

void AVAssetTimeSelector::setClips(const std::vector<StripSegment>&) {}
void AVAssetTimeSelector::setExternalScrollView(const Ref<UIScrollView>&) {}
void AVAssetTimeSelector::updateTotalContentWidth() {}
void AVAssetTimeSelector::layoutContent() {}

double AVAssetTimeSelector::totalDuration() const {
    return film ? videoDuration(*film).seconds() : 0;
}

double AVAssetTimeSelector::contentWidth() const {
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

void AVAssetTimeSelector::reload() {
    loadedSize = {contentWidth(), bounds().height()};
    assetPreview->setFrame(bounds());
    if (film)
        assetPreview->setSegments({{film, {CMTime::zero, videoDuration(*film)}, totalDuration()}}, contentWidth());
}

void AVAssetTimeSelector::layoutSubviews() {
    constexpr double tolerance = 0.5;
    UIView::layoutSubviews();
    if (std::abs(contentWidth() - loadedSize.width) > tolerance ||
        std::abs(bounds().height() - loadedSize.height) > tolerance)
        reload();
}
