#pragma once

#include "composition/Providers.h"
#include "composition/VideoConfiguration.h"

// Changes each picture of an item or of a whole film; by itself it leaves them as they are. Several threads may ask at
// once.
class CompositionEffect : public VideoConfigurationProtocol, public VideoCompositionProvider {
public:
    bool enabledInTransition = false;
    bool enabbledOutTransition = false;
    double transitionDuration = 0;
    bool workOnWholeVideo = false;

    virtual Ref<CIImage> filterFrame(const Ref<CIImage>& sourceImage, const VideoConfigurationEffectInfo&) {
        return sourceImage;
    }
    virtual Ref<CIImage> filterFrame(const Ref<CIImage>& sourceImage, CMTime /*time*/, CGSize /*renderSize*/) {
        return sourceImage;
    }

    Ref<CIImage> applyEffect(const Ref<CIImage>& image, const VideoConfigurationEffectInfo& info) final {
        return filterFrame(image, info);
    }
    Ref<CIImage> applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) final {
        return filterFrame(source, time, renderSize);
    }
};
