#include "platform/layers/LayerTree.h"

#include "platform/layers/CAAnimation.h"
#include "platform/layers/CALayer.h"

#include <algorithm>
#include <limits>

namespace {

constexpr double never = std::numeric_limits<double>::infinity();

double nextChange(const LayerNode& node, double time) {
    const LayerValues& values = node.values;
    if (!node.hasAnimations || values.speed <= 0) return never;
    const double localTime = values.localTime(time);
    double next = never;
    for (const auto& animation : node.animations) {
        if (localTime >= animation->endTime()) continue;
        next = std::min(next, localTime < animation->beginTime
                                  ? animation->beginTime
                                  : std::min(animation->nextPicture(localTime), animation->endTime()));
    }
    for (const auto& sublayer : node.sublayers)
        next = std::min(next, nextChange(*sublayer, localTime));
    if (node.mask) next = std::min(next, nextChange(*node.mask, localTime));
    return next <= localTime ? time : (next - values.timeOffset) / values.speed + values.beginTime;
}

} // namespace

LayerValues LayerNode::valuesAt(double time) const {
    LayerValues result = values;
    const double localTime = values.localTime(time);
    for (const auto& animation : animations)
        animation->apply(localTime, result);
    return result;
}

LayerTree snapshot(CALayer& layer) {
    return {layer.node()};
}

double nextChange(const LayerTree& tree, double time) {
    return tree.root ? nextChange(*tree.root, time) : never;
}
