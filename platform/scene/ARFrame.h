#pragma once

#include "platform/foundation/Object.h"
#include "platform/scene/SCNVector3.h"

// Somebody who stands in the room and looks around.
struct Eye {
    SCNVector3 position;
    // To the left, and up.
    double yaw = 0, pitch = 0;

    // Looks along its own -z.
    CATransform3D transform() const;

    bool operator==(const Eye&) const = default;
};

// The eye at one moment.
class ARCamera final : public Object {
public:
    enum class TrackingState { limited, normal };

    ARCamera(const Eye& eye, TrackingState trackingState)
        : transform(eye.transform())
        , eulerAngles(eye.pitch, eye.yaw, 0)
        , trackingState(trackingState) {}

    const CATransform3D transform;
    const SCNVector3 eulerAngles;
    const TrackingState trackingState;
};

class ARFrame final : public Object {
public:
    explicit ARFrame(const Ref<ARCamera>& camera)
        : camera(camera) {}

    const Ref<ARCamera> camera;
};
