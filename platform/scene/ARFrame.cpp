/*
 * Builds the transform that carries what an eye sees into the room.
 */
#include "platform/scene/ARFrame.h"

CATransform3D Eye::transform() const {
    // Pitch comes before yaw, so that the eye nods about its own sideways axis whichever way it
    // faces.
    return CATransform3D::rotation(pitch, 1, 0, 0)
        .concatenating(CATransform3D::rotation(yaw, 0, 1, 0))
        .concatenating(CATransform3D::translation(position.x, position.y, position.z));
}
