/*
 * Puts the media of a resource on composition tracks and passes its pictures and sound through the
 * item's configurations. Video and audio share one helper, which inserts the selected stretch at
 * normal speed and then scales it piece by piece, as the virtual paces tells it. The slow motion
 * item overrides paces and derives its duration from it, so that both agree. The start time has to
 * be set before insertion, because the place on the track and the key of the position transform
 * depend on it.
 */
#include "composition/TrackItem.h"

#include "composition/Log.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/UUID.h"
#include "platform/media/AVMutableComposition.h"

using namespace Qt::StringLiterals;

namespace {

// Plays what the resource selects at the item's place on the track.
Ref<AVMutableCompositionTrack> insert(const TrackItem& item, const ResourceTrackInfo& info,
                                      AVMutableComposition& composition, CMPersistentTrackID trackID) {
    // Items that ask for the same ID share a track, which the first of them creates.
    Ref<AVMutableCompositionTrack> track = composition.mutableTrack(trackID);
    if (!track) track = composition.addMutableTrack(info.track->mediaType(), trackID);
    if (info.track->mediaType() == AVMediaType::video) {
        // Kept for each clip and not for the track, since clips that lie differently may share
        // one. Whoever looks it up needs the same time range to get the same key.
        track->positionTransforms[positionKey(item.timeRange())] = info.track->preferredTransform();
        track->removeTimeRange(item.timeRange());
    }
    try {
        track->insertTimeRange(info.selectedTimeRange, *info.track, item.startTime);
        CMTime time = item.startTime;
        // Scaling a piece moves everything behind it, so the next piece is found after the scaled
        // length. For an item at 10 with two pieces of 1 second that become 2 and 0.5, the second
        // is scaled at 12 and ends at 12.5.
        for (const auto& [length, scaled] : item.paces(info.track->mediaType())) {
            track->scaleTimeRange({time, length}, scaled);
            time = time + scaled;
        }
    } catch (const Error& error) {
        // The caller gets the track even so and learns of the failure only from the log. If a
        // scaling fails, the media stay inserted and the earlier pieces stay scaled.
        Log::error(item.description() + u" has no place on its track: "_s + error.localizedDescription());
    }
    return track;
}

} // namespace

QString positionKey(const CMTimeRange& timeRange) {
    // Rounded to thousandths of a second, so ranges that differ by less may share a key.
    return QString::asprintf("{%.3f, %.3f}", timeRange.start.seconds(), timeRange.duration.seconds());
}

TrackItem::TrackItem(const Ref<Resource>& resource)
    : identifier(uuidString())
    , resource(resource) {}

// Works on the copy it is given and returns it. Without this, a change to the volume or frame of
// the copy would reach the original too. The identifier stays that of the original.
Ref<TrackItem> TrackItem::withOwnParts(const Ref<TrackItem>& copy) {
    copy->resource = copy->resource->copy();
    copy->videoConfiguration = copy->videoConfiguration->copy();
    copy->audioConfiguration = copy->audioConfiguration->copy();
    copy->tag = u"nil"_s;
    return copy;
}

QString TrackItem::description() const {
    return u"TrackItem(tag: %1, resource: %2)"_s.arg(tag, resource->className());
}

int TrackItem::numberOfVideoTracks() const {
    return int(resource->mediaTracks(AVMediaType::video).size());
}

int TrackItem::numberOfAudioTracks() const {
    return int(resource->mediaTracks(AVMediaType::audio).size());
}

Ref<AVMutableCompositionTrack> TrackItem::videoCompositionTrack(AVMutableComposition& composition, int index,
                                                                CMPersistentTrackID preferredTrackID) {
    return insert(*this, resource->trackInfo(AVMediaType::video, index), composition, preferredTrackID);
}

Ref<AVMutableCompositionTrack> TrackItem::audioCompositionTrack(AVMutableComposition& composition, int index,
                                                                CMPersistentTrackID preferredTrackID) {
    return insert(*this, resource->trackInfo(AVMediaType::audio, index), composition, preferredTrackID);
}

Ref<CIImage> TrackItem::applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) {
    // A picture made by the resource itself takes the place of the track's frame. The resource
    // counts from the item's start: at 12 seconds, an item that starts at 10 asks for 2. The
    // configuration gets the time of the whole film.
    const Ref<CIImage> own = resource->frameImage(time - startTime, renderSize);
    return videoConfiguration->applyEffect(own ? own : source,
                                           {.time = time, .renderSize = renderSize, .timeRange = timeRange()});
}

double TrackItem::sourceScale(CGSize renderSize) const {
    const auto tracks = resource->mediaTracks(AVMediaType::video);
    if (tracks.empty()) return 1;
    // Fitting has to see the upright size: a portrait film stored as 1920x1080 with a quarter turn
    // counts as 1080x1920.
    const CGRect upright = applying(CGRect({}, tracks[0]->naturalSize()), tracks[0]->preferredTransform());
    return videoConfiguration->scale(upright.size, renderSize);
}

void TrackItem::configureAudioMix(AVMutableAudioMixInputParameters& parameters) {
    // A ramp between equal volumes holds that volume for as long as the item plays.
    parameters.setVolumeRamp(audioConfiguration->volume, audioConfiguration->volume, timeRange());
    for (const Ref<AudioConfigurationProtocol>& node : audioConfiguration->nodes)
        appendAudioProcessingNode(parameters, node);
}

// A single piece, so the speed is the same throughout: 4 selected seconds with a duration of 2
// play twice as fast.
std::vector<TrackItem::Pace> TrackItem::paces(AVMediaType type) const {
    const ResourceTrackInfo info = resource->trackInfo(type, 0);
    return {{info.selectedTimeRange.duration, info.scaleToDuration}};
}

// Overridden so that the copy keeps its type and its speed factors; the inherited one would make a
// plain TrackItem.
Ref<TrackItem> SlowMotionRampTrackItem::copy() const {
    return withOwnParts(make<SlowMotionRampTrackItem>(*this));
}

// With the default factors the pieces average 1.275, so 10 selected seconds play for about 12.75.
CMTime SlowMotionRampTrackItem::duration() const {
    CMTime sum = CMTime::zero;
    for (const Pace& pace : paces(AVMediaType::video))
        sum = sum + pace.scaled;
    return sum;
}

std::vector<TrackItem::Pace> SlowMotionRampTrackItem::paces(AVMediaType type) const {
    constexpr int steps = 30;
    const CMTime whole = resource->selectedTimeRange.duration;
    if (type != AVMediaType::video) return TrackItem::paces(type);
    std::vector<Pace> pieces;
    for (int i = 0; i < steps; ++i) {
        // Taking differences of running totals loses nothing to rounding. A value of 100 gives 3,
        // 3, 4 and so on, which add up to 100, while 30 pieces of 3 would leave out 10.
        const CMTime length(whole.value * (i + 1) / steps - whole.value * i / steps, whole.timescale);
        // Each piece takes the factor at its beginning. By default the first is seen twice as long
        // and the last 2 - 1.5 * 29 / 30 = 0.55 times as long.
        const double factor = startSpeedFactor + (endSpeedFactor - startSpeedFactor) * i / steps;
        pieces.push_back({length, length * factor});
    }
    return pieces;
}
