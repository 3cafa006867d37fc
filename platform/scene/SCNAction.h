#pragma once

#include "platform/layers/CAMediaTimingFunction.h"

#include <functional>
#include <vector>

class SCNNode;

// What a node does by itself for some time.
class SCNAction {
public:
    static SCNAction fadeOpacity(double opacity, double duration, const CAMediaTimingFunction& timing = {});
    static SCNAction fadeIn(double duration) { return fadeOpacity(1, duration); }
    static SCNAction wait(double duration);
    // Does something with the node at each moment; `elapsed` ends with the duration itself.
    static SCNAction custom(double duration, std::function<void(SCNNode& node, double elapsed)> change);
    static SCNAction sequence(std::vector<SCNAction> actions);
    static SCNAction repeatForever(const SCNAction& action);

    // Infinite for an endless one.
    double duration() const { return length; }

    using Run = std::function<void(SCNNode& node, double elapsed)>;
    // From how the node is now. None when nothing would change.
    Run begin(SCNNode& node) const { return start(node); }

private:
    SCNAction(double duration, std::function<Run(SCNNode&)> start)
        : length(duration)
        , start(std::move(start)) {}

    double length;
    std::function<Run(SCNNode&)> start;
};
