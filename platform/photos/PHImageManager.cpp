/*
 * Answers requests for pictures of assets from three places in turn: the memory cache, the
 * thumbnail files, and the decoding of the photo or film itself. A request is entered in `waiting`
 * by the caller, the slow part runs on a global queue, and the answer is posted back to the main
 * loop. The answer and a cancellation both take the entry out of `waiting`, and whichever comes
 * first settles the request, so a completion runs at most once.
 */
#include "platform/photos/PHImageManager.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/photos/Thumbnails.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double thumbnailSide = 256;
// Larger pictures are made anew each time.
constexpr double longestCachedSide = 600;

// Of the whole picture.
int longestSide(CGSize size, CGSize target, PHImageContentMode mode) {
    // For a picture of 4096 by 3072 and a target of 256 by 256 the scales are 1/16 and 1/12. To
    // fit takes the smaller, which gives 256; to fill takes the larger, which gives 341.3, rounded
    // up to 342. The limit of 1 keeps small pictures from being enlarged.
    const double across = target.width / size.width, down = target.height / size.height;
    const double scale = mode == PHImageContentMode::aspectFit ? std::min(across, down) : std::max(across, down);
    return int(std::ceil(std::max(size.width, size.height) * std::min(scale, 1.0)));
}

Ref<CGImage> decode(const PHAsset& asset, int side) {
    const QUrl file = asset.resources().front().url;
    try {
        if (asset.mediaType() == PHAssetMediaType::image) {
            const Ref<CGImageSource> source = CGImageSource::create(FileManager::read(file));
            return source ? source->thumbnail(side) : nullptr;
        }
        const auto generator = make<AVAssetImageGenerator>(make<AVURLAsset>(file));
        // The frame is turned the way the track says it should be shown; otherwise it could lie on
        // its side.
        generator->appliesPreferredTrackTransform = true;
        generator->maximumSize = {double(side), double(side)};
        return generator->copyCGImage(CMTime::zero);
    } catch (const Error&) {
        return nullptr;
    }
}

} // namespace

PHImageManager& PHImageManager::default_() {
    static PHImageManager manager;
    return manager;
}

Ref<CGImage> PHImageManager::picture(const PHAsset& asset, CGSize targetSize, PHImageContentMode mode) {
    // An asset of 0 by 0 pixels would come out as 0, so at least one pixel is asked for.
    const int side = std::max(longestSide(asset.pixelSize(), targetSize, mode), 1);
    if (const Ref<CGImage> known = Thumbnails::find(asset, side)) return known;
    const Ref<CGImage> made = decode(asset, side);
    if (made) Thumbnails::keep(made, asset, side);
    return made;
}

PHImageRequestID PHImageManager::requestImage(const Ref<PHAsset>& asset, CGSize targetSize, PHImageContentMode mode,
                                              Completion completion) {
    if (targetSize.width <= 0 || targetSize.height <= 0) targetSize = {thumbnailSide, thumbnailSide};
    const PHImageRequestID request = ++last;
    const auto isCancelled = std::make_shared<std::atomic<bool>>(false);
    // The flag is shared with the block on the queue, which must not touch `waiting`, because the
    // map belongs to the main thread.
    waiting[request] = {std::move(completion), isCancelled};
    const auto answer = [this, request](const Ref<CGImage>& image) {
        const auto found = waiting.extract(request);
        if (found) found.mapped().completion(image ? make<UIImage>(image) : nullptr);
    };

    // The date of change is part of the key, so an edited file no longer meets its old picture.
    const QString key = QString("%1 %2 %3 %4 %5")
                            .arg(asset->localIdentifier())
                            .arg(asset->modificationDate().timeIntervalSinceReferenceDate, 0, 'f', 3)
                            .arg(targetSize.width)
                            .arg(targetSize.height)
                            .arg(int(mode));
    if (const auto known = pictures.object(key)) {
        // Even a picture at hand is answered later, so the caller has the number of the request
        // before its completion runs.
        MainLoop::post([answer, image = *known] { answer(image); });
        return request;
    }
    DispatchQueue::global(QualityOfService::userInitiated)
        .async([this, asset, targetSize, mode, key, answer, isCancelled] {
            // Saves the decoding when the request was cancelled before its turn came. A later
            // cancellation is caught in `answer`, which then finds no entry.
            if (*isCancelled) return;
            const Ref<CGImage> image = picture(*asset, targetSize, mode);
            // The size asked for decides, not that of the picture made. The cost is in bytes, 4
            // for each pixel: 256 by 192 counts as 196608.
            if (image && std::max(targetSize.width, targetSize.height) <= longestCachedSide)
                pictures.setObject(key, image, std::int64_t(image->width()) * image->height() * 4);
            MainLoop::post([answer, image] { answer(image); });
        });
    return request;
}

void PHImageManager::cancelImageRequest(PHImageRequestID request) {
    const auto found = waiting.extract(request);
    if (found) *found.mapped().isCancelled = true;
}

void PHImageManager::startCachingImages(const std::vector<Ref<PHAsset>>& assets, CGSize targetSize,
                                        PHImageContentMode mode) {
    for (const Ref<PHAsset>& asset : assets)
        requestImage(asset, targetSize, mode, [](const Ref<UIImage>&) {});
}
