/*
 * Holds what a compositor needs for one stretch of time; its members are const, so it can be read
 * while pictures are made.
 */
#include "composition/ClipTransitionInstruction.h"

#include "platform/graphics/CGImage.h"

ClipTransitionInstruction::ClipTransitionInstruction(const CMTimeRange& timeRange, std::vector<Layer> layers,
                                                     std::optional<Transition> transition, Ref<CGImage> backgroundImage,
                                                     Look look)
    : timeRange_(timeRange)
    , layers_(std::move(layers))
    , transition_(transition)
    , backgroundImage_(std::move(backgroundImage))
    , look_(std::move(look)) {}

// A path rather than a rectangle, because a turned picture does not stay parallel to the page.
CGPath ClipTransitionInstruction::Layer::shape() const {
    return CGPath::rect({{}, size}).applying(transform);
}

// Names the tracks of all layers, in their order, since a later one is shown when an earlier one
// has no picture.
std::vector<CMPersistentTrackID> ClipTransitionInstruction::requiredSourceTrackIDs() const {
    std::vector<CMPersistentTrackID> ids;
    for (const Layer& layer : layers_)
        ids.push_back(layer.trackID);
    return ids;
}
