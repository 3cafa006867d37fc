#include "Vantile/canvas/Magnet.h"

#include "platform/ui/UIFeedbackGenerator.h"

#include <algorithm>
#include <cmath>

double Magnet::pull(double step, const std::function<std::optional<Catch>(double way)>& findCatch) {
    const bool isFast = std::abs(step) > longestStep;
    if (penalty) {
        *penalty -= std::abs(step);
        if (*penalty >= 0) {
            if (isFast) return step;
            lead += step;
            return 0;
        }
    }
    const double way = step + std::clamp(lead, -std::abs(step), std::abs(step));
    const auto caught = isFast || penalty ? std::nullopt : findCatch(way);
    if (caught) UISelectionFeedbackGenerator().selectionChanged();
    penalty = caught ? std::optional(caught->hold) : std::nullopt;
    const double moved = caught ? caught->way : way;
    lead += step - moved;
    return moved;
}

void Magnet::release() {
    penalty.reset();
    lead = 0;
}

std::optional<Magnet::Catch> angleSnap(double from, double to) {
    double nearest = -180;
    for (const double angle : {-90.0, 0.0, 90.0, 180.0}) {
        if (std::abs(angle - from) < std::abs(nearest - from)) nearest = angle;
    }
    // Upside down, the angle jumps from one end of its range to the other.
    const bool isPassed = std::abs(nearest) == 180 ? from * to < 0 : (from - nearest) * (to - nearest) < 0;
    if (!isPassed) return std::nullopt;
    return Magnet::Catch{nearest - from, Magnet::angleHold};
}
