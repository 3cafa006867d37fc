/*
 * Prints time ranges and cuts overlapping ranges into consecutive pieces, with a cut wherever one
 * of them starts or ends.
 */
#include "composition/TimeRanges.h"

#include <QString>

#include <algorithm>

using namespace Qt::StringLiterals;

QString description(const CMTimeRange& range) {
    return u"{%1/%2,%3/%4}"_s.arg(range.start.value)
        .arg(range.start.timescale)
        .arg(range.duration.value)
        .arg(range.duration.timescale);
}

std::vector<CMTimeRange> slices(const std::vector<CMTimeRange>& ranges) {
    std::vector<CMTime> edges;
    for (const CMTimeRange& range : ranges) {
        edges.push_back(range.start);
        edges.push_back(range.end());
    }
    std::ranges::sort(edges);
    std::vector<CMTimeRange> result;
    for (std::size_t i = 1; i < edges.size(); ++i) {
        const CMTimeRange slice{edges[i - 1], edges[i] - edges[i - 1]};
        const bool isCovered = std::ranges::any_of(ranges, [&](const auto& range) { return range.contains(slice); });
        // Equal edges give slices of no length, and gaps lie in none of the ranges; both are
        // dropped. Ranges 0-4 and 3-6 give 0-3, 3-4 and 4-6.
        if (slice.duration > CMTime::zero && isCovered) result.push_back(slice);
    }
    return result;
}
