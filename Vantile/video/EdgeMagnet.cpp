/*
 * Decides where a dragged end lies, holding it at another edge until the finger is more than hold
 * away. The caught edge is kept between calls to pull.
 */
#include "Vantile/video/EdgeMagnet.h"

#include "platform/ui/UIFeedbackGenerator.h"

#include <algorithm>
#include <cmath>

double EdgeMagnet::pull(double from, double to, const std::vector<double>& others) {
    constexpr double longestStep = 20;
    if (caught && std::abs(to - *caught) <= hold) return *caught;
    const bool wasCaught = caught.has_value();
    caught.reset();
    // The step that tears the end off isn't searched for edges, or it could be caught again at
    // once.
    if (wasCaught || std::abs(to - from) > longestStep) return to;
    // In whole points, but for the one at which it is already.
    const double start = std::trunc(from), end = std::trunc(to);
    // The first match in list order wins, not the nearest. From 99.6 to 103.2, an edge at 103.9
    // counts as passed, one at 99.2 doesn't.
    const auto passed = std::ranges::find_if(others, [&](double other) {
        const double place = std::trunc(other);
        return place != start && place >= std::min(start, end) && place <= std::max(start, end);
    });
    if (passed == others.end()) return to;
    UISelectionFeedbackGenerator().selectionChanged();
    caught = *passed;
    return *caught;
}
