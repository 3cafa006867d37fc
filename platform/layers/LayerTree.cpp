#include "platform/layers/LayerTree.h"

#include "platform/layers/CAAnimation.h"
#include "platform/layers/CALayer.h"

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
