#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

// A place in the room that is kept track of.
class ARAnchor : public Object {
public:
    explicit ARAnchor(const CATransform3D& transform)
        : transform(transform) {}

    const CATransform3D transform;
};

// A surface on which things can be put. Its y axis points away from it.
class ARPlaneAnchor final : public ARAnchor {
public:
    using ARAnchor::ARAnchor;
};
