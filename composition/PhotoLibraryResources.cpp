/*
 * Loads media of the photo library into resources. Length and selection are set on construction,
 * so an item can be laid out before its media arrive. Films and live photos differ in which file
 * of the asset they pick and then load as any asset track; stills are requested from the image
 * manager and answer through a callback.
 */
#include "composition/PhotoLibraryResources.h"

#include "composition/ResourceTask.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/photos/PHImageManager.h"

using namespace Qt::StringLiterals;

PHAssetTrackResource::PHAssetTrackResource(const Ref<PHAsset>& phasset, PHAssetResourceType file)
    : phasset(phasset)
    , file(file) {
    duration = wholeDuration(phasset->duration());
    selectedTimeRange = {CMTime::zero, duration};
}

Ref<ResourceTask> PHAssetTrackResource::startLoading(Progress progress, Completion completion) {
    for (const PHAssetResource& each : phasset->resources()) {
        // The first file of the wanted type wins, and an asset that is already there is kept. If
        // none matches, the asset stays as it was and the base class goes on with that.
        if (!asset && each.type == file) asset = make<AVURLAsset>(each.url);
    }
    return AVAssetTrackResource::startLoading(std::move(progress), std::move(completion));
}

PHAssetImageResource::PHAssetImageResource(const Ref<PHAsset>& asset, CMTime duration)
    : asset(asset) {
    this->duration = duration;
    selectedTimeRange = {CMTime::zero, duration};
}

Ref<ResourceTask> PHAssetImageResource::startLoading(Progress, Completion completion) {
    // The failure is set before the request, so a callback without a photo reports it as it
    // stands, and one with a photo overwrites it.
    status = ResourceStatus::unavaliable;
    statusError = Error(u"com.resource.status"_s, 0, u"Empty resource"_s);
    const auto take =
        weakly(this, [completion = std::move(completion)](PHAssetImageResource& self, const Ref<UIImage>& photo) {
            if (photo) {
                self.size = photo->size();
                // The bitmap is stored unturned, while the photo's size already counts its
                // orientation; turning the picture makes the two agree.
                self.image = make<CIImage>(photo->cgImage())->oriented(photo->orientation());
                self.status = ResourceStatus::avaliable;
                self.statusError.reset();
            }
            completion(self.status, self.statusError);
        });
    PHImageManager& photos = PHImageManager::default_();
    const PHImageRequestID request = photos.requestImage(asset, {720, 720}, PHImageContentMode::aspectFit, take);
    // Cancelling needs the request's number, so the task carries it along with the shared manager.
    return make<ResourceTask>([request, &photos] { photos.cancelImageRequest(request); });
}
