#pragma once

#include "platform/scene/ARFrame.h"
#include "platform/scene/ARRaycast.h"
#include "platform/scene/RoomPhoto.h"

#include <functional>
#include <vector>

class ARSessionDelegate {
public:
    virtual void cameraDidChangeTrackingState(const ARCamera& camera) = 0;
    // The room is not known any more; tracking becomes normal again later.
    virtual void sessionWasInterrupted() = 0;

protected:
    ~ARSessionDelegate() = default;
};

// Knows the room around the person: a floor and a wall with a photo on them. Nobody carries a desktop around, so it is
// the hand that moves the eye.
class ARSession final : public Object {
public:
    ARSession();

    Weak<ARSessionDelegate> delegate;

    void run();
    void pause();

    // None before it runs.
    const Ref<ARFrame>& currentFrame() const { return frame; }

    // Empty for a ray that leaves the room. Each call gives new results; their anchors stay the same.
    std::vector<Ref<ARRaycastResult>> raycast(const ARRaycastQuery& query) const;
    // Answers later on the main loop. Since floor and wall are known, once is enough.
    Ref<ARTrackedRaycast> trackedRaycast(const ARRaycastQuery& query,
                                         std::function<void(const std::vector<Ref<ARRaycastResult>>&)> update);

    const std::vector<Ref<ARAnchor>>& anchors() const { return ownAnchors; }
    void add(const Ref<ARAnchor>& anchor) { ownAnchors.push_back(anchor); }
    void remove(const Ref<ARAnchor>& anchor) { std::erase(ownAnchors, anchor); }

    // The room

    // Things keep their places; the eye goes to where the photo was taken from.
    void setPhoto(const Ref<CGImage>& photo);
    void setViewRatio(double ratio);
    const std::optional<RoomPhoto>& room() const { return ownRoom; }

    // In radians to the left and up, and in metres. The eye stops where the photo ends.
    void turn(double left, double up);
    // In a smooth step over the next frames.
    void walk(double ahead, double toTheRight);

    // For whoever shows it, before each picture: the next frame. Says whether another one may differ from it.
    bool advance();
    // Called when the eye, which had come to rest, goes on.
    std::function<void()> eyeDidMove;

private:
    void lookAround(Ref<CGImage> photo, double viewRatio);
    bool moveTo(const Eye& next);
    void wake();

    std::optional<RoomPhoto> ownRoom;
    double viewRatio = 9.0 / 16;
    Eye eye;
    double stillAhead = 0, stillToTheRight = 0;
    Ref<ARFrame> frame;
    bool isRunning = false;
    // Frames since the room is known, and until things that follow the eye have come to rest.
    int knownFor = 0, restingIn = 0;
    const Ref<ARPlaneAnchor> floor, wall;
    std::vector<Ref<ARAnchor>> ownAnchors;
};
