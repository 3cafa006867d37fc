#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

class AVAsset;

// A clip on a strip of small pictures.
struct StripSegment {
    Ref<AVAsset> asset;
    // What is shown of it.
    CMTimeRange range;
    // For so long, when it plays faster or slower.
    double displaySeconds;
};
