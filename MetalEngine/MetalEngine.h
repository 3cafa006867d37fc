#pragma once

#include "platform/foundation/Object.h"

#include <vector>

class MetalEngineSubjectContext;
class MetalEngineSubjectLayer;
class MetalEngineSurface;
class SurfaceAllocation;
struct RenderLayerSpec;

// Something that moves and says how it looks, whenever it has asked for a frame.
class MetalEngineSubject {
public:
    virtual void update(MetalEngineSubjectContext& context) = 0;

protected:
    ~MetalEngineSubject() = default;
};

// Paints pictures that consist of many small moving pieces: those of all layers at once, on all cores. Layers keep
// their pictures in textures that they share, so that a frame takes no memory. Belongs to the main loop.
class MetalEngine {
public:
    static MetalEngine& shared();

    // The next frame, which is worked out in the next turn, asks the subject once.
    void setNeedsUpdate(const Weak<MetalEngineSubject>& subject);
    // A layer needs it no more; it may still be on the screen.
    void giveBack(Ref<SurfaceAllocation> allocation);

private:
    void renderFrame();
    // Where the layer's next picture is to be painted; nothing when there is no room, or the last ones are still in
    // use.
    bool place(MetalEngineSubjectLayer& layer, const RenderLayerSpec& format);
    Ref<SurfaceAllocation> allocate(const RenderLayerSpec& format);
    void clearUp();

    std::vector<Ref<MetalEngineSurface>> surfaces;
    std::vector<Weak<MetalEngineSubject>> updatedSubjects;
    std::vector<Ref<SurfaceAllocation>> returned;
};
