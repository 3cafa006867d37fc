#include "Vantile/collage/CollageMaskEffect.h"

#include "platform/filters/Compositing.h"

Ref<CIImage> CollageMaskEffect::filterFrame(const Ref<CIImage>& sourceImage, const VideoConfigurationEffectInfo& info) {
    if (timeRange && !timeRange->contains(info.time)) return sourceImage;
    return filters::blendWithMask(sourceImage, nullptr, maskCIImage);
}
