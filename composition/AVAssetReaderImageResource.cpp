/*
 * Hands out pictures of an asset for any time asked, through a renderer and a composer that Film
 * keeps together. Both frameImage versions end in pictureAt and differ only in the time they pass
 * to it. Loading is left to loadTracks, which fills in what the resource knows of its asset.
 */
#include "composition/AVAssetReaderImageResource.h"

#include "composition/AVAssetTrackResource.h"
#include "composition/ResourceTask.h"
#include "platform/filters/CIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/FrameRenderer.h"
#include "platform/media/PixelBufferImages.h"

// It stays open, and pictures that lie next to each other are read quickly in both directions.
struct AVAssetReaderImageResource::Film {
    Film(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition)
        : renderer(asset, composition, {})
        , composer(renderer) {}

    // Must stay declared before composer: members are built in this order, and composer is
    // constructed from renderer.
    FrameRenderer renderer;
    const FrameRenderer::Composer composer;
};

AVAssetReaderImageResource::AVAssetReaderImageResource(const Ref<AVAsset>& asset,
                                                       const Ref<AVMutableVideoComposition>& videoComposition)
    : asset(asset)
    , videoComposition(videoComposition) {
    selectedTimeRange = {CMTime::zero, wholeDuration(asset->duration().seconds())};
}

// A unique_ptr cannot be copied, so the copy starts without a film and opens its own at its first
// picture.
AVAssetReaderImageResource::AVAssetReaderImageResource(const AVAssetReaderImageResource& other)
    : ImageResource(other)
    , asset(other.asset)
    , videoComposition(other.videoComposition) {}

// Defined here because deleting the unique_ptr needs the complete Film.
AVAssetReaderImageResource::~AVAssetReaderImageResource() = default;

Ref<ResourceTask> AVAssetReaderImageResource::startLoading(Progress, Completion completion) {
    return loadTracks(*this, asset, std::move(completion));
}

Ref<CIImage> AVAssetReaderImageResource::pictureAt(CMTime time) {
    // Without a video track the resource's still image is given, and no renderer is opened.
    if (asset->tracks(AVMediaType::video).empty()) return image;
    if (!film) film = std::make_unique<Film>(*asset, videoComposition);
    return imageOf(film->composer.compose(film->renderer.read(time)));
}

Ref<CIImage> AVAssetReverseImageResource::frameImage(CMTime time, CGSize) {
    // Backwards a picture is seen from its end on.
    constexpr CMTime moment{5, 1000};
    // With 2 s to 10 s selected, media time 2 gives 9.995 and 5 gives 6.995; 10 would give 1.995,
    // so the start, 2, is taken instead.
    const CMTime last = selectedTimeRange.end() - moment;
    return pictureAt(std::max(last - (mediaTime(time) - selectedTimeRange.start), selectedTimeRange.start));
}
