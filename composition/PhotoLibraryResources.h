#pragma once

#include "composition/AVAssetTrackResource.h"
#include "composition/ImageResource.h"
#include "platform/photos/PHAsset.h"

// Media from the photo library. They have nothing to show before they are loaded.

class PHAssetTrackResource : public AVAssetTrackResource {
public:
    explicit PHAssetTrackResource(const Ref<PHAsset>& phasset)
        : PHAssetTrackResource(phasset, PHAssetResourceType::video) {}

    const Ref<PHAsset> phasset;

    Ref<Resource> copy() const override { return make<PHAssetTrackResource>(*this); }
    Ref<ResourceTask> startLoading(Progress progress, Completion completion) override;

protected:
    // From that one of the asset's files.
    PHAssetTrackResource(const Ref<PHAsset>& phasset, PHAssetResourceType file);

private:
    const PHAssetResourceType file;
};

// The clip of a photo that moves.
class PHAssetLivePhotoResource final : public PHAssetTrackResource {
public:
    explicit PHAssetLivePhotoResource(const Ref<PHAsset>& phasset)
        : PHAssetTrackResource(phasset, PHAssetResourceType::pairedVideo) {}

    Ref<Resource> copy() const override { return make<PHAssetLivePhotoResource>(*this); }
};

// A photo that stands still.
class PHAssetImageResource final : public ImageResource {
public:
    PHAssetImageResource(const Ref<PHAsset>& asset, CMTime duration);

    const Ref<PHAsset> asset;

    Ref<Resource> copy() const override { return make<PHAssetImageResource>(*this); }
    Ref<ResourceTask> startLoading(Progress progress, Completion completion) override;
};
