/*
 * Image resources whose picture changes with the time, read from an asset forwards or backwards.
 * The base class owns the open film and the way to a picture, and the reversed one replaces only
 * the choice of time and the copying.
 */
#pragma once

#include "composition/ImageResource.h"

#include <memory>

class AVAsset;
class AVMutableVideoComposition;

// Reads the pictures of a film while another one is made of them.
class AVAssetReaderImageResource : public ImageResource {
public:
    // With a composition, what that makes of all video tracks.
    explicit AVAssetReaderImageResource(const Ref<AVAsset>& asset,
                                        const Ref<AVMutableVideoComposition>& videoComposition = nullptr);
    ~AVAssetReaderImageResource() override;

    const Ref<AVAsset> asset;
    const Ref<AVMutableVideoComposition> videoComposition;

    Ref<Resource> copy() const override { return make<AVAssetReaderImageResource>(*this); }
    Ref<ResourceTask> startLoading(Progress progress, Completion completion) override;
    Ref<CIImage> frameImage(CMTime time, CGSize) override { return pictureAt(mediaTime(time)); }
    bool isReadInOrder() const override { return true; }

protected:
    AVAssetReaderImageResource(const AVAssetReaderImageResource& other);

    Ref<CIImage> pictureAt(CMTime time);

private:
    // copy() builds through make, which could not reach the protected copy constructor otherwise.
    template <class T, class... Arguments>
    friend Ref<T> make(Arguments&&... arguments);

    struct Film;
    // Null until the first picture of an asset with a video track is asked for, so resources that
    // are only loaded or copied stay light.
    std::unique_ptr<Film> film;
};

// Plays a film backwards.
class AVAssetReverseImageResource final : public AVAssetReaderImageResource {
public:
    explicit AVAssetReverseImageResource(const Ref<AVAsset>& asset)
        : AVAssetReaderImageResource(asset) {}

    Ref<Resource> copy() const override { return make<AVAssetReverseImageResource>(*this); }
    Ref<CIImage> frameImage(CMTime time, CGSize renderSize) override;
};
