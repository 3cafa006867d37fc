#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/media/AVVideoComposition.h"

// Shows the tracks of a stretch in parts of their own: the first on the left, the next to the right of it.
struct SideBySide final : AVVideoCompositionInstruction {
    SideBySide(const CMTimeRange& range, std::vector<CMPersistentTrackID> tracks)
        : range(range)
        , tracks(std::move(tracks)) {}

    CMTimeRange timeRange() const override { return range; }
    std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const override { return tracks; }

    const CMTimeRange range;
    const std::vector<CMPersistentTrackID> tracks;
};

class SideBySideCompositor final : public AVVideoCompositing {
public:
    void startVideoCompositionRequest(const Ref<AVAsynchronousVideoCompositionRequest>& request) override;

private:
    const DispatchQueue queue{"side by side"};
};
