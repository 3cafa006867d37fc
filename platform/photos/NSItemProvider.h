#pragma once

#include "platform/photos/PHAsset.h"

#include <functional>
#include <optional>

// Hands out the files of a photo or video.
class NSItemProvider {
public:
    explicit NSItemProvider(const Ref<PHAsset>& asset)
        : asset(asset) {}

    // "public.image" or "public.movie".
    bool hasItemConformingTo(const QString& type) const;
    QString suggestedName() const { return asset->filename(); }
    Date modificationDate() const { return asset->modificationDate(); }
    // Somebody may have deleted it since it was listed.
    bool isThere() const;
    // The original: whoever needs it for longer copies it in `completion`, which runs on the pool.
    void loadFileRepresentation(const QString& type, std::function<void(const std::optional<QUrl>&)> completion) const;

    bool canLoadLivePhoto() const { return asset->mediaSubtypes() & PHAssetMediaSubtype::photoLive; }
    // The picture and its clip.
    std::vector<PHAssetResource> livePhoto() const { return asset->resources(); }

private:
    Ref<PHAsset> asset;
};
