#pragma once

#include "Vantile/rendering/CompositionEffect.h"

// Shows only what lies in a cell.
class CollageMaskEffect final : public CompositionEffect {
public:
    // Where it is white, the cell is; it lies in its place on the collage.
    explicit CollageMaskEffect(const Ref<CIImage>& mask)
        : maskCIImage(mask) {}

    const Ref<CIImage> maskCIImage;

    Ref<CIImage> filterFrame(const Ref<CIImage>& sourceImage, const VideoConfigurationEffectInfo& info) override;
};
