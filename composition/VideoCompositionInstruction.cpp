/*
 * Composes the picture for one moment from the layers of an instruction. Each layer's frame is
 * turned upright and handed to its provider. The layers on main tracks are drawn first, as a
 * transition if there are exactly two, then the others over them, and the passing-through provider
 * gets the result last.
 */
#include "composition/VideoCompositionInstruction.h"

#include "composition/Transitions.h"
#include "platform/filters/CIImage.h"
#include "platform/media/PixelBufferImages.h"

#include <algorithm>

namespace {

using Layer = VideoCompositionLayerInstruction;

Ref<CIImage> picture(const Layer& layer, const AVAsynchronousVideoCompositionRequest& request) {
    const Ref<CVPixelBuffer> frame = request.sourceFrame(layer.trackID, layer.sourceScale);
    // A track without a frame gives null, which callers treat as a layer that isn't there.
    return frame ? layer.apply(imageOf(frame), request.compositionTime(), request.renderContext()->size()) : nullptr;
}

// Without one of the two pictures there is none. Without a transition the clip that ends hides the other one.
Ref<CIImage> overlap(const Layer& one, const Layer& other, const AVAsynchronousVideoCompositionRequest& request) {
    // The clip that ends first is the outgoing one, whatever the order of the layers. With one at
    // 0-4 and other at 3-8, one goes out.
    const bool isOther = other.timeRange.end() <= one.timeRange.end();
    const Layer &outgoing = isOther ? other : one, &incoming = isOther ? one : other;
    const Ref<CIImage> background = picture(outgoing, request), foreground = picture(incoming, request);
    if (!background || !foreground) return nullptr;
    if (!outgoing.transition) return background;
    const CMTimeRange both = outgoing.timeRange.intersection(incoming.timeRange);
    // The share of the overlap that has passed: for an overlap from 3 to 4, a time of 3.25 gives
    // 0.25. The two ranges have to overlap, or this divides by zero.
    const double tween = (request.compositionTime() - both.start).seconds() / both.duration.seconds();
    return outgoing.transition->renderImage(foreground, background, tween, request.renderContext()->size());
}

} // namespace

Ref<CIImage> VideoCompositionLayerInstruction::apply(const Ref<CIImage>& sourceImage, CMTime time,
                                                     CGSize renderSize) const {
    // The stored picture is turned first, so that providers only deal with upright ones.
    return videoCompositionProvider->applyEffect(sourceImage->transformed(prefferdTransform), time, renderSize);
}

std::vector<CMPersistentTrackID> VideoCompositionInstruction::requiredSourceTrackIDs() const {
    std::vector<CMPersistentTrackID> ids;
    for (const Layer& layer : layerInstructions)
        ids.push_back(layer.trackID);
    return ids;
}

Ref<CIImage> VideoCompositionInstruction::apply(const AVAsynchronousVideoCompositionRequest& request) const {
    std::vector<const Layer*> clips, others;
    for (const Layer& layer : layerInstructions) {
        // The lists hold pointers into layerInstructions, so that must not change while they are
        // in use. Both keep its order from back to front.
        const bool isMain = std::ranges::find(mainTrackIDs, layer.trackID) != mainTrackIDs.end();
        (isMain ? clips : others).push_back(&layer);
    }
    Ref<CIImage> seen;
    const auto show = [&](const std::vector<const Layer*>& layers) {
        for (const Layer* layer : layers) {
            // Each picture goes over what has been gathered so far; the first one found becomes
            // the base.
            if (const Ref<CIImage> above = picture(*layer, request)) seen = seen ? above->composited(seen) : above;
        }
    };
    if (clips.size() == 2) {
        seen = overlap(*clips[0], *clips[1], request);
    } else {
        show(clips);
    }
    show(others);
    const auto& last = passingThroughVideoCompositionProvider;
    // With nothing seen the last provider isn't asked, and the caller gets null.
    return seen && last ? last->applyEffect(seen, request.compositionTime(), request.renderContext()->size()) : seen;
}
