#pragma once

#include "platform/foundation/CMTime.h"

#include <vector>

class QString;

// Seconds count as whole units of a 600th.
inline std::weak_ordering operator<=>(CMTime time, double seconds) {
    return time <=> CMTime::fromSeconds(seconds, 600);
}

// "{0/600,1200/600}"
QString description(const CMTimeRange& range);

// The stretches of time between all edges, in order, without those that none of the ranges covers.
std::vector<CMTimeRange> slices(const std::vector<CMTimeRange>& ranges);
