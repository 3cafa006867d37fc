#pragma once

#include "platform/foundation/Published.h"
#include "platform/scene/ARFrame.h"
#include "platform/scene/ARRaycast.h"
#include "platform/scene/SCNNode.h"

#include <set>

// Shows where something would be put: it lies on the surface in the middle of the view. While there is none it floats
// before the eye, open at its sides.
class FocusSquare final : public SCNNode {
public:
    // Without a result nothing has been found yet.
    struct State {
        Ref<ARRaycastResult> result;
        Ref<ARCamera> camera;

        bool isDetecting() const { return result != nullptr; }
        bool operator==(const State&) const = default;
    };

    FocusSquare();

    const State& state() const { return ownState; }
    void setState(const State& next);
    // Of the next state on.
    Publisher<State> statePublisher() const { return ownState.publisher(); }

    // The plus in its middle: off while something rides there. Shows with the next state.
    bool shouldShowPlusPlane = true;

    // What rides on it is seen without it, too.
    bool isOwnHidden() const { return positioningNode->isHidden(); }
    void setOwnHidden(bool isHidden) { positioningNode->setHidden(isHidden); }

private:
    enum class Alignment { horizontal, vertical };
    class Segment;

    void showFloating();
    void track(const ARRaycastResult& result, const Ref<ARCamera>& camera);
    void turn(const SCNQuaternion& orientation, double duration, std::function<void()> completion = {});
    double distanceScale(const Ref<ARCamera>& camera) const;
    void openSquare();
    void closeSquare(bool flashes);
    void closeSegments();
    void bounce();
    void flash();

    Published<State> ownState;
    bool isOpen = false, isAnimating = false, isChangingOrientation = false, isPointingDownwards = true;
    std::vector<SCNVector3> recentPositions;
    std::set<Ref<ARAnchor>> visitedPlanes;
    int counterToNextOrientationUpdate = 0;
    // Has the size, the pulse, and everything that is seen.
    const Ref<SCNNode> positioningNode;
    std::vector<Ref<Segment>> segments;
    Ref<SCNNode> fillPlane, plusPlane;
};
