/*
 * Edits a track as a list of segments that lie end to end. Each edit first cuts segments at the
 * borders of its range, so that it then works on whole ones, and afterwards closeRanks moves what
 * lies behind. The cuts depend on segments being in order and without gaps, which closeRanks
 * restores. The composition itself hands out track numbers and is as long as its longest track.
 */
#include "platform/media/AVMutableComposition.h"

#include "platform/media/AVError.h"

#include <algorithm>

namespace {

// The part of a segment that plays during `range`, which it touches.
AVCompositionTrackSegment part(const AVCompositionTrackSegment& segment, const CMTimeRange& range) {
    const CMTimeMapping& mapping = segment.timeMapping;
    const CMTimeRange target = mapping.target.intersection(range);
    AVCompositionTrackSegment result = segment;
    result.timeMapping.target = target;
    // An empty segment has no source to cut, and a whole one keeps its source exactly.
    if (segment.isEmpty() || target == mapping.target) return result;
    // At normal speed the source moves by the same amount as the target, so no proportion has to
    // be rounded.
    if (mapping.source.duration == mapping.target.duration) {
        result.timeMapping.source = {mapping.source.start + (target.start - mapping.target.start), target.duration};
    } else {
        // Both ends are mapped, not the length, so that two neighbours meet at the same source
        // time. When 10 s play in 5 s, a cut at 2 s gives the source ranges 0 to 4 and 4 to 10.
        const CMTime start = mapping.sourceTime(target.start);
        result.timeMapping.source = {start, mapping.sourceTime(target.end()) - start};
    }
    return result;
}

} // namespace

std::size_t AVMutableCompositionTrack::cut(CMTime time) {
    std::size_t index = 0;
    while (index < segments_.size() && segments_[index].timeMapping.target.end() <= time)
        ++index;
    // Nothing is cut at a border. A time at or behind the end gives the number of segments, which
    // is the place to append.
    if (index == segments_.size() || time <= segments_[index].timeMapping.target.start) return index;
    // A copy, because its place in the list is overwritten before the second half is made from it.
    const AVCompositionTrackSegment whole = segments_[index];
    const CMTimeRange& target = whole.timeMapping.target;
    segments_[index] = part(whole, {target.start, time - target.start});
    segments_.insert(segments_.begin() + std::ptrdiff_t(index) + 1, part(whole, {time, target.end() - time}));
    return index + 1;
}

// Only starts change; lengths and sources stay. Empty segments at the end are dropped, so the
// track ends with something that plays.
void AVMutableCompositionTrack::closeRanks(std::size_t from) {
    for (std::size_t i = from; i < segments_.size(); ++i)
        segments_[i].timeMapping.target.start = i == 0 ? CMTime::zero : segments_[i - 1].timeMapping.target.end();
    while (!segments_.empty() && segments_.back().isEmpty())
        segments_.pop_back();
}

void AVMutableCompositionTrack::insertTimeRange(const CMTimeRange& range, const AVAssetTrack& track, CMTime at) {
    const CMTimeRange wanted = range.intersection(track.timeRange());
    // Copies are collected before the list changes. A throw therefore leaves the track as it was,
    // and a track can be inserted into itself.
    std::vector<AVCompositionTrackSegment> pieces;
    if (at.isNumeric() && at >= CMTime::zero && wanted.duration > CMTime::zero) {
        for (const AVCompositionTrackSegment& segment : track.segments()) {
            if (segment.timeMapping.target.intersection(wanted).duration > CMTime::zero)
                pieces.push_back(part(segment, wanted));
        }
    }
    // Also true when there are no pieces at all, as for a bad time or a range outside the track.
    if (std::all_of(pieces.begin(), pieces.end(), [](const auto& piece) { return piece.isEmpty(); }))
        throw AVError::make(AVError::unknown, "nothing to insert");

    const CMTime end = timeRange().end();
    // An insertion at 6 s into a track of 4 s first gets an empty segment from 4 to 6.
    if (at > end) segments_.push_back({.timeMapping = {{}, {end, at - end}}});
    const std::size_t index = cut(at);
    // Keeps the distance from the start of the wanted range: with a range from 3 s, a piece at 5 s
    // inserted at 10 s begins at 12 s.
    for (AVCompositionTrackSegment& piece : pieces)
        piece.timeMapping.target.start = at + (piece.timeMapping.target.start - wanted.start);
    segments_.insert(segments_.begin() + std::ptrdiff_t(index), pieces.begin(), pieces.end());
    closeRanks(index + pieces.size());
}

void AVMutableCompositionTrack::removeTimeRange(const CMTimeRange& range) {
    const CMTimeRange gone = range.intersection(timeRange());
    if (gone.duration <= CMTime::zero) return;
    // The earlier border is cut first. The second cut only adds a segment behind it, so `first`
    // stays right.
    const std::size_t first = cut(gone.start), last = cut(gone.end());
    segments_.erase(segments_.begin() + std::ptrdiff_t(first), segments_.begin() + std::ptrdiff_t(last));
    closeRanks(first);
}

void AVMutableCompositionTrack::scaleTimeRange(const CMTimeRange& range, CMTime duration, bool isVarispeed) {
    const CMTimeRange scaled = range.intersection(timeRange());
    // A new length of zero or less changes nothing; removing is up to removeTimeRange.
    if (scaled.duration <= CMTime::zero || !duration.isNumeric() || duration <= CMTime::zero) return;
    const std::size_t first = cut(scaled.start), last = cut(scaled.end());
    // Maps old times to new ones: when 2 to 6 s shrink to a length of 2 s, a border at 4 s moves
    // to 3 s.
    const CMTimeMapping pace{scaled, {scaled.start, duration}};
    for (std::size_t i = first; i < last; ++i) {
        CMTimeRange& target = segments_[i].timeMapping.target;
        // Read before this segment's target changes. The last one ends exactly where the range
        // does, so rounding at inner borders does not add up.
        const CMTime end = i + 1 == last ? pace.target.end() : pace.targetTime(target.end());
        target.start = i == first ? scaled.start : segments_[i - 1].timeMapping.target.end();
        // A single segment takes the wanted length as it is, without a subtraction.
        target.duration = last - first == 1 ? duration : end - target.start;
        segments_[i].isVarispeed = isVarispeed;
    }
    closeRanks(last);
}

Ref<AVMutableCompositionTrack> AVMutableComposition::addMutableTrack(AVMediaType type,
                                                                     CMPersistentTrackID preferredTrackID) {
    CMPersistentTrackID trackID = preferredTrackID;
    if (trackID <= 0 || track(trackID)) {
        // Counts up from 1 and so fills holes: with 1 and 3 taken, the next is 2.
        trackID = 1;
        while (track(trackID))
            ++trackID;
    }
    const auto added = make<AVMutableCompositionTrack>(type, trackID);
    tracks_.push_back(added);
    return added;
}

void AVMutableComposition::removeTrack(const Ref<AVAssetTrack>& track) {
    std::erase(tracks_, track);
}

Ref<AVMutableCompositionTrack> AVMutableComposition::mutableTrack(CMPersistentTrackID trackID) const {
    return as<AVMutableCompositionTrack>(track(trackID));
}

CMTime AVMutableComposition::duration() const {
    // A composition without tracks has a length of zero.
    CMTime end = CMTime::zero;
    for (const Ref<AVAssetTrack>& track : tracks_)
        end = std::max(end, track->timeRange().end());
    return end;
}
