/*
 * Works out times and properties of a track from its list of segments. Times are converted by one
 * proportion between the two ranges of a mapping, in either direction. Size, rates and channels
 * come from the file of the first segment that is not empty, so a track put together from
 * different files answers for that one.
 */
#include "platform/media/AVAssetTrack.h"

#include "platform/media/MediaFile.h"

#include <algorithm>
#include <numeric>

namespace {

// A 64-bit value times a 32-bit timescale does not fit in 64 bits.
__extension__ using Wide = __int128;

// `length` times `part` / `whole`, in units fine enough for every film and sound.
CMTime proportion(CMTime length, CMTime part, CMTime whole) {
    // A range without length maps each time to its start instead of dividing by zero.
    if (!length.isNumeric() || !part.isNumeric() || !whole.isNumeric() || whole.value == 0) return CMTime::zero;
    Wide above = Wide(part.value) * whole.timescale;
    Wide below = Wide(whole.value) * part.timescale;
    // Room for the two products to come.
    while (above > Wide(1) << 62 || above < -(Wide(1) << 62) || below > Wide(1) << 62) {
        // Halving both keeps their ratio nearly the same. At 62 bits, the product with a 64-bit
        // value below still fits in 128.
        above /= 2;
        below /= 2;
    }
    // The end of one range meets the end of the other exactly, in its own timescale and without
    // rounding.
    if (above == below) return length;

    CMTime fine = length;
    // A timescale of 600 becomes 6,000,000. The limit on the value keeps the multiplication by ten
    // from overflowing.
    while (fine.timescale < 1'000'000 && std::abs(fine.value) < qint64(1) << 50) {
        fine.value *= 10;
        fine.timescale *= 10;
    }
    const Wide product = above * fine.value;
    // Division cuts towards zero, so half the divisor is added with the sign of the product to
    // round to the nearest: -5 / 3 becomes (-5 - 1) / 3 = -2.
    const Wide half = product < 0 ? -below / 2 : below / 2;
    return {qint64((product + half) / below), fine.timescale};
}

const MediaStream* firstStream(const std::vector<AVCompositionTrackSegment>& segments) {
    for (const AVCompositionTrackSegment& segment : segments) {
        if (!segment.isEmpty()) return &segment.file->stream(segment.stream);
    }
    return nullptr;
}

} // namespace

// With 10 s of source played in 5 s, 2 s after the target's start is 2 * 10 / 5 = 4 s into the
// source.
CMTime CMTimeMapping::sourceTime(CMTime targetTime) const {
    return source.start + proportion(source.duration, targetTime - target.start, target.duration);
}

CMTime CMTimeMapping::targetTime(CMTime sourceTime) const {
    return target.start + proportion(target.duration, sourceTime - source.start, source.duration);
}

// The first and the last segment are enough because segments lie in order and without gaps.
CMTimeRange AVAssetTrack::timeRange() const {
    if (segments_.empty()) return {};
    const CMTime start = segments_.front().timeMapping.target.start;
    return {start, segments_.back().timeMapping.target.end() - start};
}

CGSize AVAssetTrack::naturalSize() const {
    const MediaStream* stream = firstStream(segments_);
    return stream ? stream->naturalSize : CGSize();
}

double AVAssetTrack::nominalFrameRate() const {
    const MediaStream* stream = firstStream(segments_);
    return stream ? stream->frameRate : 0;
}

double AVAssetTrack::sampleRate() const {
    const MediaStream* stream = firstStream(segments_);
    return stream ? stream->sampleRate : 0;
}

int AVAssetTrack::channels() const {
    const MediaStream* stream = firstStream(segments_);
    return stream ? stream->channels : 0;
}
