#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/media/AVMediaType.h"

#include <vector>

class AVMutableComposition;
class AVMutableVideoComposition;
class ClipTransitionInstruction;

// The clips of a page on tracks, one after the other.
struct PageComposition {
    Ref<AVMutableComposition> composition;
    // Of each clip.
    std::vector<CMTime> clipStartTimes;
    std::vector<CMPersistentTrackID> audioTrackIDs;
};

// What is to be seen when.
struct ClipInstructions {
    std::vector<Ref<ClipTransitionInstruction>> instructions;
    // The highest among the clips; 0 when none tells.
    double frameRate = 0;

    // The pictures that follow them.
    Ref<AVMutableVideoComposition> pictures(CGSize size) const;
};
