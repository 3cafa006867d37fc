#include "Vantile/document/SubtitlesData.h"

#include <algorithm>
#include <cmath>

double SubtitlesData::readableTime(double time) const {
    // Until then they may still be fading in.
    constexpr double arrival = 0.1;
    const bool isReadable = std::ranges::any_of(subtitlePages, [&](const Ref<SubtitlesPage>& page) {
        const auto& rows = page->subtitleRows;
        return rows.front()->startTimestamp + arrival <= time && time <= rows.back()->endTimestamp - arrival;
    });
    if (isReadable) return time;
    double nearest = time, least = INFINITY;
    for (const Ref<SubtitlesRow>& row : subtitleRows) {
        if (row->segments.empty()) continue;
        const double start = row->startTimestamp, end = row->endTimestamp;
        const double way = std::abs(std::clamp(time, start, std::max(start, end)) - time);
        if (way < least) nearest = (start + end) / 2;
        least = std::min(least, way);
    }
    return nearest;
}
