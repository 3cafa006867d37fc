#include "composition/ClipTransitionInstruction.h"

#include "platform/graphics/CGImage.h"

ClipTransitionInstruction::ClipTransitionInstruction(const CMTimeRange& timeRange, std::vector<Layer> layers,
                                                     std::optional<Transition> transition, Ref<CGImage> backgroundImage)
    : timeRange_(timeRange)
    , layers_(std::move(layers))
    , transition_(transition)
    , backgroundImage_(std::move(backgroundImage)) {}

std::vector<CMPersistentTrackID> ClipTransitionInstruction::requiredSourceTrackIDs() const {
    std::vector<CMPersistentTrackID> ids;
    for (const Layer& layer : layers_)
        ids.push_back(layer.trackID);
    return ids;
}
