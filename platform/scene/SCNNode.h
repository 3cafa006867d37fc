#pragma once

#include "platform/foundation/Object.h"
#include "platform/scene/SCNAction.h"
#include "platform/scene/SCNAnimated.h"

#include <QString>

#include <memory>
#include <vector>

class CAAnimation;
class SCNPlane;

// A place in space that may show a plane and holds others. What it says about itself is where it goes: `presentation…`
// tells how it looks on the way there.
class SCNNode : public Object {
public:
    SCNNode() = default;
    explicit SCNNode(const Ref<SCNPlane>& geometry);
    ~SCNNode() override;

    QString name;

    // In the space of the parent.
    const SCNVector3& position() const { return ownPosition.get(); }
    void setPosition(const SCNVector3& position) { change(ownPosition, position); }
    const SCNQuaternion& orientation() const { return ownOrientation.get(); }
    void setOrientation(const SCNQuaternion& orientation);
    // The same in radians about x, then y, then z. They may go on beyond a whole turn.
    const SCNVector3& eulerAngles() const { return angles; }
    void setEulerAngles(const SCNVector3& radians);
    const SCNVector3& scale() const { return ownScale.get(); }
    void setScale(const SCNVector3& scale) { change(ownScale, scale); }
    void setScale(double scale) { setScale(SCNVector3(scale, scale, scale)); }
    CATransform3D transform() const;
    // Without slant and perspective.
    void setTransform(const CATransform3D& transform);

    CATransform3D worldTransform() const;
    void setWorldTransform(const CATransform3D& transform);
    SCNVector3 worldPosition() const { return translation(worldTransform()); }

    // Of all that it holds.
    double opacity() const { return ownOpacity.get(); }
    void setOpacity(double opacity) { change(ownOpacity, opacity); }
    bool isHidden() const { return hidden; }
    void setHidden(bool isHidden);
    // What has a higher one lies in front of everything with a lower one, however far away it is.
    int renderingOrder() const { return order; }
    virtual void setRenderingOrder(int renderingOrder);
    const Ref<SCNPlane>& geometry() const { return plane; }

    // A node has one place: adding it here takes it from wherever it was. Its own position stays.
    SCNNode* parentNode() const { return parent; }
    const std::vector<Ref<SCNNode>>& childNodes() const { return children; }
    void addChildNode(const Ref<SCNNode>& node);
    void removeFromParentNode();

    // In place of one under an equal key.
    void runAction(const SCNAction& action, const QString& key = {});
    bool hasAction(const QString& key) const;
    void removeAction(const QString& key);
    // Only for "transform.scale.x" and the like.
    void addAnimation(const CAAnimation& animation, const QString& key);

    // For whoever shows the scene.

    CATransform3D presentationTransform(double time) const;
    double presentationOpacity(double time) const { return ownOpacity.at(time); }
    // Lets all actions here and below do what they do at a time.
    void runActions(double time);
    // Whether anything here or below looks different soon.
    bool isMoving(double time) const;
    // Called after a change here or below.
    std::function<void()> sceneDidChange;
    void didChange();

private:
    struct Running {
        QString key;
        double begin;
        double duration;
        std::shared_ptr<const SCNAction::Run> run;
    };
    struct Animation {
        QString key;
        double begin;
        Ref<const CAAnimation> animation;
    };

    template <class T>
    void change(SCNAnimated<T>& value, const T& next) {
        if (value.set(next)) didChange();
    }

    const Ref<SCNPlane> plane;
    SCNAnimated<SCNVector3> ownPosition = SCNVector3(), ownScale = SCNVector3{1, 1, 1};
    SCNAnimated<SCNQuaternion> ownOrientation = SCNQuaternion();
    SCNVector3 angles;
    SCNAnimated<double> ownOpacity = 1.0;
    bool hidden = false;
    int order = 0;
    SCNNode* parent = nullptr;
    std::vector<Ref<SCNNode>> children;
    std::vector<Running> actions;
    std::vector<Animation> animations;
};
