/*
 * Gives resources without media of their own a black film to fill their track, and maps item time
 * to media time.
 */
#include "composition/Resource.h"

#include "composition/ResourceTask.h"
#include "platform/foundation/Bundle.h"
#include "platform/media/AVAsset.h"

using namespace Qt::StringLiterals;

namespace {

const AVAsset& emptyAsset() {
    static const Ref<AVURLAsset> film =
        make<AVURLAsset>(Bundle::ofModule(u"OrvaneComposition"_s).url(u"black_empty.mp4"_s).value_or(QUrl()));
    return *film;
}

} // namespace

CMTime Resource::mediaTime(CMTime time) const {
    // With 4 seconds selected from second 10 and played in 2, speed is 2, so 0.5 in the item is
    // second 11 of the media. The scaled duration must not be zero.
    const double speed = selectedTimeRange.duration.seconds() / scaledDuration().seconds();
    return CMTime::fromSeconds(selectedTimeRange.start.seconds() + time.seconds() * speed, 600);
}

Ref<ResourceTask> Resource::startLoading(Progress, Completion completion) {
    // Nothing is loaded here, so the present status is reported before the function returns.
    completion(status, statusError);
    return nullptr;
}

std::vector<Ref<AVAssetTrack>> Resource::mediaTracks(AVMediaType type) const {
    return emptyAsset().tracks(type);
}

ResourceTrackInfo Resource::trackInfo(AVMediaType type, int index) const {
    // A thirtieth of a second of black is stretched over the whole item; an index past the tracks
    // throws.
    return {mediaTracks(type).at(std::size_t(index)), {CMTime::zero, {1, 30}}, scaledDuration()};
}
