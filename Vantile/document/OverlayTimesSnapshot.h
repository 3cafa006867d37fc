#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

#include <optional>
#include <vector>

class ItemAdditionalInfo;
class SubtitleSegment;
class Subtitles;

// When everything on a page is to be seen. It refers to settings and segments, to write the times back into them.
struct OverlayTimesSnapshot {
    struct Overlay {
        Ref<ItemAdditionalInfo> info;
        CMTime start;
        CMTime end;
    };
    struct SegmentTimes {
        Ref<SubtitleSegment> segment;
        double start;
        double end;
    };

    std::vector<Overlay> overlay;
    std::optional<Overlay> backdrop;
    Ref<Subtitles> subtitles;
    std::vector<Ref<SubtitleSegment>> segments;
    std::vector<SegmentTimes> segmentTimes;
    // Where the clips began and where the page ended, in seconds.
    std::vector<double> bounds;
    double end = 0;
};
