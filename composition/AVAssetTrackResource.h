#pragma once

#include "composition/Resource.h"

class AVAsset;

// A film or a sound.
class AVAssetTrackResource : public Resource {
public:
    AVAssetTrackResource() = default;
    explicit AVAssetTrackResource(const Ref<AVAsset>& asset);

    Ref<AVAsset> asset;

    Ref<Resource> copy() const override { return make<AVAssetTrackResource>(*this); }
    Ref<ResourceTask> startLoading(Progress progress, Completion completion) override;
    std::vector<Ref<AVAssetTrack>> mediaTracks(AVMediaType type) const override;
    ResourceTrackInfo trackInfo(AVMediaType type, int index) const override;
};

// In whole units of a 600th, of which a part does not count.
CMTime wholeDuration(double seconds);
// What every resource learns of its film: size, duration and whether it can be played.
Ref<ResourceTask> loadTracks(Resource& resource, const Ref<AVAsset>& asset, Resource::Completion completion);
