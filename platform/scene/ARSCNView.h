#pragma once

#include "platform/scene/ARSession.h"
#include "platform/scene/SCNNode.h"
#include "platform/ui/UIView.h"

#include <QImage>

class CADisplayLink;
struct LayerTree;

class ARSCNViewDelegate {
public:
    // Before each picture, in which what is done here shows.
    virtual void willShowPicture() = 0;

protected:
    ~ARSCNViewDelegate() = default;
};

// Things in a room, as an eye sees them. Every plane is a layer whose transform is the whole way from the plane through
// the room and the eye to the screen: so the window, pictures and films show the same. Where neither the eye nor a
// thing moves, nothing runs.
class ARSCNView final : public UIView {
public:
    explicit ARSCNView(const CGRect& frame = {});
    ~ARSCNView() override;

    const Ref<ARSession> session;
    const Ref<SCNNode> rootNode;
    // The eye. What it holds moves along with it.
    const Ref<SCNNode> pointOfView;
    Weak<ARSCNViewDelegate> delegate;

    // Behind the eye a point is seen where it would be in front, mirrored through the middle.
    CGPoint projectPoint(const SCNVector3& point) const;
    // The nodes whose planes lie under a point, the foremost first. Clear parts of a picture count, too.
    std::vector<Ref<SCNNode>> nodesAt(CGPoint point) const;
    // None before there is a frame.
    std::optional<ARRaycastQuery> raycastQuery(CGPoint point) const;

    // What is seen now, without the views above it.
    QImage picture(double scale) const;
    LayerTree scene() const;

    // Called by itself before each picture of the screen, while something moves.
    void showPicture();

    void layoutSubviews() override;
    void didMoveToWindow() override;

private:
    struct Shown {
        Ref<SCNNode> node;
        // In the tree.
        std::size_t place;
        CATransform3D toView;
        double opacity;
        double distance;
    };
    void collect(const Ref<SCNNode>& node, const CATransform3D& toRoom, double opacity, double time,
                 std::vector<Shown>& shown) const;
    // From back to front.
    std::vector<Shown> shownNodes(double time) const;
    CATransform3D toView(double time) const;

    void wake();
    void showRoom(const CATransform3D& toView);
    void showPlanes(const std::vector<Shown>& shown);

    // Everything that is seen of the scene.
    const Ref<CALayer> stage;
    const Ref<CALayer> floor, wall;
    std::vector<Ref<CALayer>> planes;
    Ref<CADisplayLink> link;
    bool hasChanged = true;
};
