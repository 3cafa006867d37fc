#pragma once

#include "Vantile/video/AssetVideoScrollView.h"

class AudioWaveformView;

// A film, or clips that follow each other, laid out as a strip of small pictures on which each place is a time.
class AVAssetTimeSelector final : public UIView {
public:
    explicit AVAssetTimeSelector(const CGRect& frame = {});

    // So many seconds fit into the width. What is shorter fills it all the same.
    double maxDuration = 15;

    const Ref<AVAsset>& asset() const { return film; }
    void setAsset(const Ref<AVAsset>& asset);
    // In place of the whole film.
    void setClips(const std::vector<StripSegment>& clips);

    // A scroll view that has the strip move along: its contents are as wide as the strip. The pictures then have their
    // sound below them.
    void setExternalScrollView(const Ref<UIScrollView>& scrollView);
    // To be called when its contents have another width.
    void updateTotalContentWidth();
    // To be called when it has moved.
    void layoutContent();

    // In seconds.
    double totalDuration() const;
    // Nothing without a film. Places beyond the strip stand for its ends.
    std::optional<CMTime> timeAt(double x) const;
    std::optional<double> xFor(CMTime time) const;

    void layoutSubviews() override;

private:
    void reload();
    void reloadPictures();
    std::vector<StripSegment> segments() const;
    double contentWidth() const;

    const Ref<AssetVideoScrollView> assetPreview;
    const Ref<AudioWaveformView> audioWaveform;
    Ref<AVAsset> film;
    std::vector<StripSegment> clips;
    Weak<UIScrollView> externalScrollView;
    // For which the pictures were made.
    CGSize loadedSize;
};
