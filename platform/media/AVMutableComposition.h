#pragma once

#include "platform/media/AVAsset.h"

#include <QString>

#include <map>
#include <vector>

// A track that is put together from pieces of others. Building one belongs to one thread; whoever plays it works on a
// copy of its segments.
class AVMutableCompositionTrack final : public AVAssetTrack {
public:
    using AVAssetTrack::AVAssetTrack;

    void setPreferredTransform(const CGAffineTransform& transform) { preferredTransform_ = transform; }

    // Puts a piece of `track` at a time and moves what lies behind it. Throws when the track holds nothing of `range`;
    // nothing changes then.
    void insertTimeRange(const CMTimeRange& range, const AVAssetTrack& track, CMTime at);
    // What lies behind moves forward.
    void removeTimeRange(const CMTimeRange& range);
    // Plays the range faster or slower. What lies behind keeps its pace and moves. The pitch is up to who plays the
    // film, unless it `isVarispeed`.
    void scaleTimeRange(const CMTimeRange& range, CMTime duration, bool isVarispeed = false);

    // How the pictures of each piece lie, under names that the caller makes up.
    std::map<QString, CGAffineTransform> positionTransforms;

private:
    // The index of the segment that begins at `time`, cutting one in two where needed.
    std::size_t cut(CMTime time);
    // From this segment on, each begins where the one before it ends.
    void closeRanks(std::size_t from);
};

class AVMutableComposition final : public AVAsset {
public:
    // A wanted number that is taken, or 0, gives the next free one.
    Ref<AVMutableCompositionTrack> addMutableTrack(AVMediaType type, CMPersistentTrackID preferredTrackID = 0);
    void removeTrack(const Ref<AVAssetTrack>& track);
    Ref<AVMutableCompositionTrack> mutableTrack(CMPersistentTrackID trackID) const;

    using AVAsset::tracks;
    std::vector<Ref<AVAssetTrack>> tracks() const override { return tracks_; }
    CMTime duration() const override;

private:
    std::vector<Ref<AVAssetTrack>> tracks_;
};
