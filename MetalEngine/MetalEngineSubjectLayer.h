#pragma once

#include "MetalEngine/MetalEngineSurface.h"
#include "platform/layers/CALayer.h"

// A layer whose picture the engine paints.
class MetalEngineSubjectLayer : public CALayer {
public:
    ~MetalEngineSubjectLayer() override;

    // Show the same picture.
    std::vector<Ref<CALayer>> cloneLayers;

private:
    friend class MetalEngine;
    void show(const Ref<CGImage>& picture);

    Ref<SurfaceAllocation> allocation;
};
