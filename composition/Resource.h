#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/media/AVMediaType.h"

#include <optional>
#include <vector>

class AVAsset;
class AVAssetTrack;
class CIImage;
class ResourceTask;

enum class ResourceStatus { unavaliable, avaliable };

// What of a track is played, and for how long.
struct ResourceTrackInfo {
    Ref<AVAssetTrack> track;
    CMTimeRange selectedTimeRange;
    CMTime scaleToDuration;
};

// The media behind an item of a Timeline. By itself it has only a black film, for those that draw their pictures.
class Resource : public Object {
public:
    Resource() = default;

    CMTime duration = CMTime::zero;
    CMTimeRange selectedTimeRange;
    // Of the pictures. A side along which a film is turned may be negative.
    CGSize size;
    ResourceStatus status = ResourceStatus::unavaliable;
    std::optional<Error> statusError;

    // How long the selected part plays: as long as it is, unless told otherwise.
    CMTime scaledDuration() const { return scaled.isValid() ? scaled : selectedTimeRange.duration; }
    void setScaledDuration(CMTime duration) { scaled = duration; }
    void applySpeed(float speed) { scaled = selectedTimeRange.duration * double(1 / speed); }

    // The time in the media for one that is counted from the start of the item.
    CMTime mediaTime(CMTime time) const;

    // Of the same media, with the same part of it selected, and to be loaded again.
    virtual Ref<Resource> copy() const { return make<Resource>(*this); }

    // `completion` may be called at once, or later on the main queue; it is not when the resource is gone by then.
    // There is no task when there is nothing to wait for.
    using Progress = std::function<void(double done)>;
    using Completion = std::function<void(ResourceStatus status, const std::optional<Error>& error)>;
    virtual Ref<ResourceTask> startLoading(Progress progress, Completion completion);

    virtual std::vector<Ref<AVAssetTrack>> mediaTracks(AVMediaType type) const;
    virtual ResourceTrackInfo trackInfo(AVMediaType type, int index) const;

    // A picture of its own, for whoever has no film. Times are counted from the start of the item.
    virtual Ref<CIImage> frameImage(CMTime /*time*/, CGSize /*renderSize*/) { return nullptr; }
    // Whether it must be asked for pictures by one thread, best in order.
    virtual bool isReadInOrder() const { return false; }

protected:
    Resource(const Resource& other)
        : Object()
        , duration(other.duration)
        , selectedTimeRange(other.selectedTimeRange)
        , size(other.size)
        , scaled(other.scaledDuration()) {}

private:
    template <class T, class... Arguments>
    friend Ref<T> make(Arguments&&... arguments);

    CMTime scaled = CMTime::invalid;
};
