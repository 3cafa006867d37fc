/*
 * Connects a film or a sound to the resource that stands for it. loadTracks either reads the facts
 * at once or waits for a file to load, and both ways end in takeFacts and the completion.
 * AVAssetTrackResource starts with the length the asset gives at construction and has it replaced
 * when loading succeeds.
 */
#include "composition/AVAssetTrackResource.h"

#include "composition/Log.h"
#include "composition/ResourceTask.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/media/AVAsset.h"

using namespace Qt::StringLiterals;

// The cast cuts towards zero: 1.2345 s is 740.7 units and becomes 740/600.
CMTime wholeDuration(double seconds) {
    return {qint64(seconds * 600), 600};
}

namespace {

// The size is that of the first video track after its preferred transform; a sound leaves it as it
// was. An asset without tracks does not change the status.
void takeFacts(Resource& resource, const AVAsset& asset) {
    const auto pictures = asset.tracks(AVMediaType::video);
    if (!pictures.empty()) resource.size = applying(pictures[0]->naturalSize(), pictures[0]->preferredTransform());
    if (!asset.tracks().empty()) resource.status = ResourceStatus::avaliable;
    resource.duration = asset.duration();
}

} // namespace

// For an asset that is not an AVURLAsset, or for none, completion runs before this returns, and
// there is no task to cancel.
Ref<ResourceTask> loadTracks(Resource& resource, const Ref<AVAsset>& asset, Resource::Completion completion) {
    const auto file = as<AVURLAsset>(asset);
    if (!file) {
        // What was put together here has its tracks already.
        if (asset) takeFacts(resource, *asset);
        completion(resource.status, resource.statusError);
        return nullptr;
    }
    const auto finish = weakly(&resource, [file, completion = std::move(completion)](Resource& self) {
        if (file->loadingStatus() == AVKeyValueStatus::loaded) {
            takeFacts(self, *file);
        } else {
            // Only the error is set; the status passed to completion is the one the resource had
            // before.
            self.statusError = file->loadingError();
            Log::error(u"The tracks of %1 cannot be read: %2"_s.arg(
                file->url().toLocalFile(), self.statusError ? self.statusError->localizedDescription() : QString()));
        }
        completion(self.status, self.statusError);
    });
    // Goes through the main queue, so that the resource is changed and completion called there,
    // whatever thread the loading answers on.
    file->loadValuesAsynchronously([finish] { DispatchQueue::main().async(finish); });
    return make<ResourceTask>([file] { file->cancelLoading(); });
}

AVAssetTrackResource::AVAssetTrackResource(const Ref<AVAsset>& asset)
    : asset(asset) {
    duration = wholeDuration(asset->duration().seconds());
    selectedTimeRange = {CMTime::zero, duration};
}

Ref<ResourceTask> AVAssetTrackResource::startLoading(Progress, Completion completion) {
    return loadTracks(*this, asset, std::move(completion));
}

std::vector<Ref<AVAssetTrack>> AVAssetTrackResource::mediaTracks(AVMediaType type) const {
    return asset ? asset->tracks(type) : std::vector<Ref<AVAssetTrack>>();
}

// An index outside the tracks makes at() throw, and so does any index when there is no asset.
ResourceTrackInfo AVAssetTrackResource::trackInfo(AVMediaType type, int index) const {
    return {mediaTracks(type).at(std::size_t(index)), selectedTimeRange, scaledDuration()};
}
