/*
 * Builds actions as recipes: an action holds its duration and a start function, and begin makes a
 * Run from the node as it is at that moment. What a Run remembers belongs to it alone, so one
 * action can be begun many times. Sequences and repetitions begin their parts only when their turn
 * comes.
 */
#include "platform/scene/SCNAction.h"

#include "platform/scene/SCNNode.h"

#include <algorithm>
#include <cmath>
#include <limits>

SCNAction SCNAction::fadeOpacity(double opacity, double duration, const CAMediaTimingFunction& timing) {
    return {duration, [=](SCNNode& node) -> Run {
                const double before = node.opacity();
                if (before == opacity) return {};
                return [=](SCNNode& node, double elapsed) {
                    // The end is set exactly, and a duration of 0 never reaches the division.
                    node.setOpacity(elapsed < duration ? mixed(before, opacity, timing(elapsed / duration)) : opacity);
                };
            }};
}

SCNAction SCNAction::wait(double duration) {
    // A Run that does nothing, not an empty one: runAction would not keep that, and the wait would
    // be over at once.
    return {duration, [](SCNNode&) { return [](SCNNode&, double) {}; }};
}

SCNAction SCNAction::custom(double duration, std::function<void(SCNNode&, double)> change) {
    return {duration, [change = std::move(change)](SCNNode&) { return change; }};
}

SCNAction SCNAction::sequence(std::vector<SCNAction> actions) {
    double duration = 0;
    for (const SCNAction& action : actions)
        duration += action.duration();
    return {duration, [actions = std::move(actions)](SCNNode& node) -> Run {
                if (actions.empty()) return {};
                return [actions, index = std::size_t(0), begun = 0.0,
                        run = actions[0].begin(node)](SCNNode& node, double elapsed) mutable {
                    // One late call may finish several parts. After wait(1) and a fade of 0.5, a
                    // first call at 1.7 ends the wait, begins the fade and runs it at 0.5, its
                    // end.
                    while (index < actions.size()) {
                        const double length = actions[index].duration();
                        if (run) run(node, std::min(elapsed - begun, length));
                        if (elapsed - begun < length || ++index == actions.size()) return;
                        begun += length;
                        run = actions[index].begin(node);
                    }
                };
            }};
}

SCNAction SCNAction::repeatForever(const SCNAction& action) {
    return {std::numeric_limits<double>::infinity(), [action](SCNNode& node) -> Run {
                return [action, round = 0.0, run = action.begin(node)](SCNNode& node, double elapsed) mutable {
                    // The duration must be finite and above zero. Rounds missed between two calls
                    // are skipped: from round 0 to 2.3 rounds, round 0 is ended and round 2 begun.
                    const double now = std::floor(elapsed / action.duration());
                    if (now > round) {
                        if (run) run(node, action.duration());
                        round = now;
                        run = action.begin(node);
                    }
                    if (run) run(node, elapsed - round * action.duration());
                };
            }};
}
