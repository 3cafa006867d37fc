#pragma once

#include "platform/scene/ARAnchor.h"
#include "platform/scene/SCNVector3.h"

// From a place in the room into a direction.
struct ARRaycastQuery {
    SCNVector3 origin;
    SCNVector3 direction;
};

// Where a ray meets a surface. What is put there with this transform lies on it.
class ARRaycastResult final : public Object {
public:
    ARRaycastResult(const CATransform3D& worldTransform, const Ref<ARPlaneAnchor>& anchor)
        : worldTransform(worldTransform)
        , anchor(anchor) {}

    const CATransform3D worldTransform;
    const Ref<ARPlaneAnchor> anchor;
};

// Answers for as long as the surfaces are still being found.
class ARTrackedRaycast final : public Object {
public:
    void stop() { stopped = true; }
    bool isStopped() const { return stopped; }

private:
    bool stopped = false;
};
