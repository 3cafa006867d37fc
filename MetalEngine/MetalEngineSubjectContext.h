#pragma once

#include "MetalEngine/MetalEnginePlaceholder.h"
#include "MetalEngine/MetalEngineSubjectLayer.h"
#include "platform/foundation/Logging.h"
#include "platform/metal/MTLCommandBuffer.h"

using namespace Qt::StringLiterals;

// Can be used again once the frame that used it is done.
class MetalEngineResource : public Object {
public:
    virtual void free() = 0;
};

// The work of one frame, as its subjects write it down. Functions get the values of the placeholders that are named
// behind them; where one is still empty the step is left out.
class MetalEngineSubjectContext {
public:
    // `work(MTLCommandBuffer&, …)` has something computed, before anything is painted. Its result is for later steps.
    template <class Work, class... Inputs>
    auto compute(Work work, const Ref<MetalEnginePlaceholder<Inputs>>&... inputs) {
        using Output = std::invoke_result_t<Work&, MTLCommandBuffer&, const Inputs&...>;
        const auto output = make<MetalEnginePlaceholder<Output>>();
        computeOperations.push_back([=](MTLCommandBuffer& commands) mutable {
            if (areReady(inputs...)) output->contents = work(commands, *inputs->contents...);
        });
        return output;
    }

    // `work(const MTLCanvas&, const QRect& place, …)` paints a part of the layer's picture, which has that place in the
    // texture. Several cores call it at once.
    template <class Work, class... Inputs>
    void renderToLayer(const RenderLayerSpec& format, const Weak<MetalEngineSubjectLayer>& layer, Work work,
                       const Ref<MetalEnginePlaceholder<Inputs>>&... inputs) {
        renderOperations.push_back(
            {format, layer, [=](MTLCommandBuffer& commands, const SurfaceAllocation& allocation) {
                 if (!areReady(inputs...)) return;
                 const QRect place = allocation.subRect();
                 commands.paint(allocation.surface->texture, place,
                                [=](const MTLCanvas& canvas) { work(canvas, place, *inputs->contents...); });
             }});
    }

    // Hears that the frame is done.
    void addCustomCompletion(std::function<void()> completion) { completions.push_back(std::move(completion)); }
    void freeOnCompletion(const Ref<MetalEngineResource>& resource) { resources.push_back(resource); }

private:
    friend class MetalEngine;

    struct RenderOperation {
        RenderLayerSpec format;
        Weak<MetalEngineSubjectLayer> layer;
        std::function<void(MTLCommandBuffer&, const SurfaceAllocation&)> commands;
    };

    template <class... Inputs>
    static bool areReady(const Ref<MetalEnginePlaceholder<Inputs>>&... inputs) {
        if ((bool(inputs->contents) && ...)) return true;
        print(u"Could not resolve renderToLayer inputs"_s);
        return false;
    }

    std::vector<std::function<void(MTLCommandBuffer&)>> computeOperations;
    std::vector<RenderOperation> renderOperations;
    std::vector<Ref<MetalEngineResource>> resources;
    std::vector<std::function<void()>> completions;
};
