#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

class AVAsset;
class AVMutableVideoComposition;
class CGImage;

enum class AVAssetImageGeneratorResult { succeeded, failed, cancelled };

// Makes single pictures of a film. A job that has begun keeps its generator alive; several generators work side by
// side.
class AVAssetImageGenerator final : public Object {
public:
    explicit AVAssetImageGenerator(const Ref<AVAsset>& asset);

    const Ref<AVAsset>& asset() const { return asset_; }
    // Turns pictures upright, as the track asks for. Films with a video composition always are.
    bool appliesPreferredTrackTransform = false;
    // In pixels: pictures are shrunk to fit. A side of 0 sets no limit.
    CGSize maximumSize;
    // Without a limit, a picture nearby that can be had at once is good enough. Otherwise it is the right one.
    CMTime requestedTimeToleranceBefore = CMTime::positiveInfinity;
    CMTime requestedTimeToleranceAfter = CMTime::positiveInfinity;
    Ref<AVMutableVideoComposition> videoComposition;
    // These pictures are in sight: they come before those of others. Single ones always do.
    bool isUrgent = false;

    // On the calling thread. Throws when there is no picture.
    Ref<CGImage> copyCGImage(CMTime time) const;

    // Called once for each requested time, on a thread of the generator's own. The pictures come in the order of time.
    using Handler = std::function<void(CMTime requestedTime, const Ref<CGImage>& image,
                                       AVAssetImageGeneratorResult result, const std::optional<Error>& error)>;
    void generateCGImagesAsynchronously(const std::vector<CMTime>& times, Handler handler);
    // What has not been answered yet is answered as cancelled.
    void cancelAllCGImageGeneration();

private:
    struct Film;
    std::unique_ptr<Film> film() const;
    bool isExact() const;

    const Ref<AVAsset> asset_;
    // Each job knows how many there were when it began.
    std::atomic<int> cancellations = 0;
};
