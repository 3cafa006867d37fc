/*
 * Sets up image generators and player items, either straight from an asset or by laying track
 * items on a fresh Timeline and handing that to a CompositionGenerator. The full-range functions
 * first pass their item through fullRangeCopy, so they show the whole film while the caller's item
 * keeps its selection.
 */
#include "composition/ImageGenerators.h"

#include "composition/CompositionGenerator.h"
#include "composition/TrackItem.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVPlayerItem.h"

Ref<AVAssetImageGenerator> makeImageGenerator(const std::vector<Ref<TrackItem>>& trackItems, CGSize renderSize) {
    const auto timeline = make<Timeline>();
    timeline->renderSize = renderSize;
    // The items themselves are shared here, not copied, and keep the start times they came with.
    timeline->videoChannel.assign(trackItems.begin(), trackItems.end());
    return make<CompositionGenerator>(timeline)->buildImageGenerator();
}

Ref<AVAssetImageGenerator> makeExactImageGenerator(const Ref<AVAsset>& asset) {
    const auto generator = make<AVAssetImageGenerator>(asset);
    // With the tolerances at zero the generator may not answer with a nearby frame.
    generator->requestedTimeToleranceBefore = generator->requestedTimeToleranceAfter = CMTime::zero;
    generator->appliesPreferredTrackTransform = true;
    return generator;
}

Ref<AVAssetImageGenerator> makeCopy(const AVAssetImageGenerator& generator) {
    const auto copy = make<AVAssetImageGenerator>(generator.asset());
    copy->appliesPreferredTrackTransform = generator.appliesPreferredTrackTransform;
    copy->maximumSize = generator.maximumSize;
    copy->videoComposition = generator.videoComposition;
    copy->requestedTimeToleranceBefore = generator.requestedTimeToleranceBefore;
    copy->requestedTimeToleranceAfter = generator.requestedTimeToleranceAfter;
    return copy;
}

void fitMaximumSize(AVAssetImageGenerator& generator, CGSize size) {
    generator.maximumSize = size;
    const std::vector<Ref<AVAssetTrack>> tracks = generator.asset()->tracks(AVMediaType::video);
    // A zero size stays as the maximum, which sets no limit; without a video track there are no
    // proportions to work from.
    if (size == CGSize() || tracks.empty()) return;
    const auto [width, height] = tracks.front()->naturalSize();
    // The bound is a square of the longer side, so it holds for upright and lying films alike.
    // Width 60 at screen scale 2 for 1920×1080 gives about 213 pixels, which leaves 120 pixels, or
    // 60 points, for the shorter side. The height of `size` plays no part beyond the zero check.
    const double longer = size.width * std::max(width, height) / std::min(width, height) * screenScale;
    generator.maximumSize = {longer, longer};
}

Ref<TrackItem> fullRangeCopy(const TrackItem& item) {
    const Ref<TrackItem> copy = item.copy();
    Resource& media = *copy->resource;
    // Must be read before the selection is widened below. If 4 of 10 seconds are selected and play
    // in 2, slowness is 0.5 and the whole film plays in 5. The selection must not be empty, as its
    // length is the divisor.
    const double slowness = item.duration().seconds() / media.selectedTimeRange.duration.seconds();
    media.selectedTimeRange = {CMTime::zero, media.duration};
    copy->setDuration(media.duration * slowness);
    copy->startTime = CMTime::zero;
    return copy;
}

Ref<AVAssetImageGenerator> makeFullRangeImageGenerator(const TrackItem& item, CGSize renderSize) {
    const Ref<AVAssetImageGenerator> generator = makeImageGenerator({fullRangeCopy(item)}, renderSize);
    fitMaximumSize(*generator, renderSize);
    return generator;
}

Ref<AVPlayerItem> makeFullRangePlayerItem(const TrackItem& item, CGSize renderSize) {
    const Ref<TrackItem> copy = fullRangeCopy(item);
    const auto timeline = make<Timeline>();
    timeline->renderSize = renderSize;
    timeline->videoChannel = {copy};
    // Both channels hold the same copy, so picture and sound share one time range.
    timeline->audioChannel = {copy};
    return make<CompositionGenerator>(timeline)->buildPlayerItem();
}
