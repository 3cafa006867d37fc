#pragma once

#include "platform/foundation/Object.h"
#include "platform/layers/LayerValues.h"

#include <memory>
#include <vector>

class CAAnimation;
class CALayer;

// One layer at one moment, with its animations still to be worked out. It never changes.
struct LayerNode {
    LayerValues values;
    // From back to front.
    std::vector<std::shared_ptr<const LayerNode>> sublayers;
    std::shared_ptr<const LayerNode> mask;
    // In the order in which they were added: later ones win.
    std::vector<Ref<const CAAnimation>> animations;
    // Here or further up the tree.
    bool hasAnimations = false;

    // `time` is that of the parent.
    LayerValues valuesAt(double time) const;
};

// A tree of layers at one moment, for any thread. It shares what did not change with the trees taken before.
struct LayerTree {
    std::shared_ptr<const LayerNode> root;

    bool operator==(const LayerTree&) const = default;
};

LayerTree snapshot(CALayer& layer);

// When the tree will look different by itself: at once while an animation runs, and perhaps never.
double nextChange(const LayerTree& tree, double time);
