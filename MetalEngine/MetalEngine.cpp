/*
 * Gathers the subjects that ask for a frame and works it out in one later turn of the main queue.
 * Subjects write their steps into a context; compute steps go into the command buffer before the
 * render steps that need their results. After the commit the painted layers show their new
 * pictures. Allocations given back are held while they are shown.
 */
#include "MetalEngine/MetalEngine.h"

#include "MetalEngine/MetalEngineSubjectContext.h"
#include "platform/foundation/DispatchQueue.h"

#include <algorithm>

MetalEngine& MetalEngine::shared() {
    // Never destroyed: layers may outlive the rest of the program.
    static auto& engine = *new MetalEngine;
    return engine;
}

void MetalEngine::setNeedsUpdate(const Weak<MetalEngineSubject>& subject) {
    // A subject that asks twice is noted once, and only the first one in an empty list queues a
    // frame.
    if (std::ranges::find(updatedSubjects, subject) != updatedSubjects.end()) return;
    if (updatedSubjects.empty()) DispatchQueue::main().async([this] { renderFrame(); });
    updatedSubjects.push_back(subject);
}

void MetalEngine::giveBack(Ref<SurfaceAllocation> allocation) {
    // By then the screen shows something else.
    constexpr double soon = 1;
    returned.push_back(std::move(allocation));
    if (returned.size() == 1) DispatchQueue::main().asyncAfter(soon, [this] { clearUp(); });
}

void MetalEngine::renderFrame() {
    clearUp();
    MetalEngineSubjectContext context;
    // The list is emptied before any subject runs, so one that asks again from update() gets the
    // next frame and doesn't change the list being walked.
    for (const auto& subject : std::exchange(updatedSubjects, {})) {
        if (const auto living = subject.lock()) living->update(context);
    }
    const auto commands = make<MTLCommandBuffer>();
    for (const auto& operation : context.computeOperations)
        operation(*commands);
    std::vector<Ref<MetalEngineSubjectLayer>> painted;
    for (const auto& operation : context.renderOperations) {
        const auto layer = operation.layer.lock();
        if (!layer) continue;
        // Several operations may paint one layer. Only the first may flip its allocation, or the
        // later ones would not land in the same picture.
        const bool isBegun = std::ranges::find(painted, layer) != painted.end();
        if (!isBegun && !place(*layer, operation.format)) continue;
        operation.commands(*commands, *layer->allocation);
        if (!isBegun) painted.push_back(layer);
    }
    // The lists are copied because the context ends with this function, while the handler may run
    // later.
    commands->addCompletedHandler([resources = context.resources, completions = context.completions] {
        for (const auto& resource : resources)
            resource->free();
        for (const auto& completion : completions)
            completion();
    });
    commands->commit();
    for (const auto& layer : painted)
        layer->show(layer->allocation->show());
}

bool MetalEngine::place(MetalEngineSubjectLayer& layer, const RenderLayerSpec& format) {
    if (layer.allocation && layer.allocation->format != format) giveBack(std::exchange(layer.allocation, nullptr));
    if (!layer.allocation) layer.allocation = allocate(format);
    return layer.allocation && layer.allocation->flip();
}

Ref<SurfaceAllocation> MetalEngine::allocate(const RenderLayerSpec& format) {
    // A small format first tries the room left in existing surfaces; a large one gets a new
    // surface at once.
    if (MetalEngineSurface::isSmall(format)) {
        for (const auto& surface : surfaces) {
            if (auto found = surface->allocateIfPossible(format)) return found;
        }
    }
    const auto surface = MetalEngineSurface::fitting(format);
    if (!surface) return nullptr;
    surfaces.push_back(surface);
    return surface->allocateIfPossible(format);
}

// What nobody looks at any more.
void MetalEngine::clearUp() {
    // Allocations go first: their places leave the packing with them, which can make a surface
    // empty for the next line.
    std::erase_if(returned, [](const auto& allocation) { return !allocation->isShown(); });
    std::erase_if(surfaces, [](const auto& surface) { return surface->packContext.isEmpty(); });
}
