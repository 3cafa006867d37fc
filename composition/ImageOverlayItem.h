#pragma once

#include "composition/Providers.h"
#include "composition/VideoConfiguration.h"

#include <QString>

#include <vector>

class ImageResource;

// A picture that lies over the film for a while, without a track of its own.
class ImageOverlayItem final : public Object, public ImageCompositionProvider {
public:
    // As large as it is, in the corner.
    explicit ImageOverlayItem(const Ref<ImageResource>& resource);

    QString identifier;
    Ref<ImageResource> resource;
    Ref<VideoConfiguration> videoConfiguration = make<VideoConfiguration>();

    CMTime duration() const override;
    Ref<ImageOverlayItem> copy() const;

    Ref<CIImage> applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) override;
    bool isReadInOrder() const override;
};

// Lays several pictures over the film, each while its time has come. Later ones come out on top.
class ImageCompositionGroupProvider final : public Object, public VideoCompositionProvider {
public:
    // Sees the film with the pictures on it.
    Ref<VideoCompositionProvider> passingThroughVideoCompositionProvider;
    std::vector<Ref<ImageCompositionProvider>> imageCompositionProviders;

    Ref<CIImage> applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) override;
    bool isReadInOrder() const override;
};
