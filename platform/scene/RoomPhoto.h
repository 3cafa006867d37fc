#pragma once

#include "platform/foundation/Object.h"
#include "platform/scene/ARFrame.h"

#include <optional>

class CGImage;

// A floor and a wall, known from one photo. It lies on both as the eye saw them that took it, so everything moves
// rightly when another eye looks. Where floor and wall meet in the photo tells how that eye was held.
class RoomPhoto {
public:
    // The angle between the upper and the lower edge of what an eye sees.
    static constexpr double fieldOfView = 1.0471975512;
    // Of the photo's height, above the floor.
    static constexpr double floorLine = 0.73;

    // For views with this width / height.
    RoomPhoto(const Ref<CGImage>& photo, double viewRatio);

    const Ref<CGImage> photo;
    const double viewRatio;
    const Eye firstEye;

    // A part of the photo: its pixels, and the way from there into the room, with perspective.
    struct Part {
        CGRect pixels;
        CATransform3D toRoom;
    };
    Part onFloor() const;
    Part onWall() const;

    struct Hit {
        SCNVector3 place;
        bool isOnWall;
    };
    // Nothing for a ray that leaves the room.
    std::optional<Hit> hit(const SCNVector3& origin, const SCNVector3& direction) const;

    // Whether an eye stands in the room and sees nothing beyond the photo.
    bool isWithin(const Eye& eye) const;

private:
    Part part(bool isOnWall) const;
    bool shows(const SCNVector3& place) const;

    // Of the photo, in its pixels.
    double lens() const;
};
