/*
 * Gives each picture to the layer and its clones alike, and returns the allocation when the layer
 * dies.
 */
#include "MetalEngine/MetalEngineSubjectLayer.h"

#include "MetalEngine/MetalEngine.h"

MetalEngineSubjectLayer::~MetalEngineSubjectLayer() {
    if (allocation) MetalEngine::shared().giveBack(std::move(allocation));
}

void MetalEngineSubjectLayer::show(const Ref<CGImage>& picture) {
    setContents(picture);
    for (const Ref<CALayer>& clone : cloneLayers)
        clone->setContents(picture);
}
