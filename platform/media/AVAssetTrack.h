#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/media/AVMediaType.h"

#include <memory>
#include <vector>

class MediaFile;

// `source` plays during `target`, faster or slower where the two differ in length.
struct CMTimeMapping {
    CMTimeRange source;
    CMTimeRange target;

    // Both times go on beyond the ranges, at the same pace.
    CMTime sourceTime(CMTime targetTime) const;
    CMTime targetTime(CMTime sourceTime) const;

    bool operator==(const CMTimeMapping&) const = default;
};

// A stretch of a track: a piece of one file, or nothing.
struct AVCompositionTrackSegment {
    CMTimeMapping timeMapping;
    std::shared_ptr<const MediaFile> file;
    int stream = 0;
    // Its sound is higher the faster it plays, also in a film that keeps the pitch of all others.
    bool isVarispeed = false;

    bool isEmpty() const { return !file; }
};

class AVAssetTrack : public Object {
public:
    AVAssetTrack(AVMediaType mediaType, CMPersistentTrackID trackID)
        : mediaType_(mediaType)
        , trackID_(trackID) {}

    AVMediaType mediaType() const { return mediaType_; }
    CMPersistentTrackID trackID() const { return trackID_; }

    // From the first segment to the end of the last.
    CMTimeRange timeRange() const;
    // In order and without gaps between them.
    const std::vector<AVCompositionTrackSegment>& segments() const { return segments_; }

    // Pictures as they are stored, in square pixels. This turns them upright, with their top left corner at (0, 0).
    CGSize naturalSize() const;
    const CGAffineTransform& preferredTransform() const { return preferredTransform_; }
    // The average; 0 when unknown.
    double nominalFrameRate() const;

    double sampleRate() const;
    int channels() const;

protected:
    std::vector<AVCompositionTrackSegment> segments_;
    CGAffineTransform preferredTransform_;

private:
    const AVMediaType mediaType_;
    const CMPersistentTrackID trackID_;
};
