/*
 * Lays one flat photo out as a floor and a wall and tells which eyes may look at them. The lens
 * and the pitch of firstEye follow from the photo's size and the line where floor and wall meet.
 * part uses both to carry pixels into the room, shows to go back from a place to the photo, and
 * isWithin joins hit and shows to try the edge of a view. The floor is at height 0, the wall at a
 * negative z.
 */
#include "platform/scene/RoomPhoto.h"

#include "platform/graphics/CGImage.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

// A small room, or what people put there would be lost in it.
constexpr double wall = -1.8, eyeHeight = 0.84, nearestToWall = 0.35;
// More of the photo than an eye sees at once: room to look around.
constexpr double margin = 1.25;

// The side that runs out first decides. A photo of 1000 x 3000 in a view of 9/16 gives 1.25 *
// 1.6875, about 2.11: the eye sees 1422 pixels of the height and 800 of the width, which is 1000 /
// 1.25.
double zoom(const CGImage& photo, double viewRatio) {
    return margin * std::max(1.0, viewRatio * photo.height() / photo.width());
}

double lensOf(const CGImage& photo, double viewRatio) {
    return photo.height() / zoom(photo, viewRatio) / 2 / std::tan(RoomPhoto::fieldOfView / 2);
}

// The foot of the wall lies atan(0.84 / 1.8), about 25 degrees, below the horizon. In a photo of
// 4000 x 3000 with a view of 9/16 it is 690 pixels below the middle, about 18.4 degrees at a lens
// of 2078, so the eye was held some 6.7 degrees downwards.
double pitchOf(const CGImage& photo, double viewRatio) {
    const double line = (RoomPhoto::floorLine - 0.5) * photo.height();
    return std::atan(line / lensOf(photo, viewRatio)) - std::atan(eyeHeight / -wall);
}

} // namespace

RoomPhoto::RoomPhoto(const Ref<CGImage>& photo, double viewRatio)
    : photo(photo)
    , viewRatio(viewRatio)
    , firstEye{{0, eyeHeight, 0}, 0, pitchOf(*photo, viewRatio)} {}

double RoomPhoto::lens() const {
    return lensOf(*photo, viewRatio);
}

RoomPhoto::Part RoomPhoto::onFloor() const {
    return part(false);
}

RoomPhoto::Part RoomPhoto::onWall() const {
    return part(true);
}

// Each pixel goes along its ray until that meets the plane. Distances along the rays become the perspective.
RoomPhoto::Part RoomPhoto::part(bool isOnWall) const {
    const double width = photo->width(), height = photo->height(), line = std::round(floorLine * height), f = lens();
    // The wall goes on behind the floor, or a seam would show between their soft edges.
    constexpr double behind = 3;
    const CGRect pixels = isOnWall ? CGRect(0, 0, width, line + behind) : CGRect(0, line, width, height - line);
    const SCNVector3 eye = firstEye.position;
    CATransform3D turn = firstEye.transform();
    // Rays are directions; the eye's place would be added to them otherwise.
    turn.m41 = turn.m42 = turn.m43 = 0;
    const auto meet = [&](double x, double y, double z) {
        const SCNVector3 ray = mapped({x / f, -y / f, z}, turn);
        const double toPlane = isOnWall ? -ray.z : -ray.y, distance = isOnWall ? eye.z - wall : eye.y;
        // The place is still multiplied by toPlane, which becomes w, so the sum stays linear in
        // the pixel and three rows describe the whole part. On the floor a ray of (0, -0.5, -1)
        // gives z = -0.84 and w = 0.5, a point 1.68 m ahead.
        const SCNVector3 place = eye * toPlane + ray * distance;
        return std::array{place.x, place.y, place.z, toPlane};
    };
    const auto x = meet(1, 0, 0), y = meet(0, 1, 0);
    const auto corner = meet(pixels.minX() - width / 2, pixels.minY() - height / 2, -1);
    return {pixels,
            {x[0], x[1], x[2], x[3], y[0], y[1], y[2], y[3], 0, 0, 1, 0, corner[0], corner[1], corner[2], corner[3]}};
}

std::optional<RoomPhoto::Hit> RoomPhoto::hit(const SCNVector3& origin, const SCNVector3& direction) const {
    // Counted in lengths of the direction, which need not be 1. A division by zero does no harm,
    // as that plane then counts as not met. From the first eye (0, -0.4, -1) needs 1.8 to the wall
    // and 2.1 to the floor, so it hits the wall.
    const double toWall = (wall - origin.z) / direction.z, toFloor = -origin.y / direction.y;
    const bool meetsWall = direction.z < 0, meetsFloor = direction.y < 0;
    if (!meetsWall && !meetsFloor) return std::nullopt;
    const bool isOnWall = meetsWall && (!meetsFloor || toWall < toFloor);
    return Hit{origin + direction * (isOnWall ? toWall : toFloor), isOnWall};
}

bool RoomPhoto::shows(const SCNVector3& place) const {
    const SCNVector3 seen = mapped(place, firstEye.transform().inverted());
    if (seen.z >= 0) return false;
    constexpr double half = 0.5;
    const double x = seen.x / -seen.z * lens(), y = seen.y / -seen.z * lens();
    return std::abs(x) <= photo->width() / 2.0 + half && std::abs(y) <= photo->height() / 2.0 + half;
}

bool RoomPhoto::isWithin(const Eye& eye) const {
    if (eye.position.z < wall + nearestToWall) return false;
    // Nine points on each side, from -1 to 1 in steps of 0.25. A ray that leaves the room fails
    // like one that lands beside the photo.
    constexpr int steps = 8;
    const double height = std::tan(fieldOfView / 2), width = height * viewRatio;
    CATransform3D turn = eye.transform();
    turn.m41 = turn.m42 = turn.m43 = 0;
    const auto isSeen = [&](double x, double y) {
        const auto met = hit(eye.position, mapped({x * width, y * height, -1}, turn));
        return met && shows(met->place);
    };
    // All around the edge of what it sees.
    for (int i = 0; i <= steps; ++i) {
        const double part = 2.0 * i / steps - 1;
        if (!isSeen(part, -1) || !isSeen(part, 1) || !isSeen(-1, part) || !isSeen(1, part)) return false;
    }
    return true;
}
