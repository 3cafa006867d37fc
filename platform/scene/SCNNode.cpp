/*
 * Keeps a tree of nodes with their places, looks and movements. Setters store the values to go to,
 * and didChange carries the news up through the parents to whoever listens there. For a picture,
 * runActions lets actions change the nodes and drops what has ended, isMoving tells whether more
 * pictures are needed, and presentationTransform gives the place at that time. Parents own their
 * children, while a child knows its parent by a plain pointer, so both ends must be kept in step.
 */
#include "platform/scene/SCNNode.h"

#include "platform/layers/CAAnimation.h"
#include "platform/layers/LayerValues.h"
#include "platform/scene/SCNPlane.h"

#include <algorithm>

namespace {

CATransform3D transform(const SCNVector3& position, const SCNQuaternion& orientation, const SCNVector3& scale) {
    // Size comes first, along the node's own axes, then the turn, then the place; in another order
    // the place would be turned or scaled, too.
    return CATransform3D::scale(scale.x, scale.y, scale.z)
        .concatenating(orientation.transform())
        .concatenating(CATransform3D::translation(position.x, position.y, position.z));
}

} // namespace

SCNNode::SCNNode(const Ref<SCNPlane>& geometry)
    : plane(geometry) {
    plane->didChange = [this] { didChange(); };
}

SCNNode::~SCNNode() {
    // The plane and the children may outlive this node and would otherwise keep pointers to it.
    if (plane) plane->didChange = nullptr;
    for (const auto& child : children)
        child->parent = nullptr;
}

// Place

void SCNNode::setOrientation(const SCNQuaternion& orientation) {
    if (orientation == ownOrientation.get()) return;
    angles = orientation.eulerAngles();
    change(ownOrientation, orientation);
}

void SCNNode::setEulerAngles(const SCNVector3& radians) {
    // Kept as given, since an orientation cannot tell a full turn from none.
    angles = radians;
    change(ownOrientation, SCNQuaternion::eulerAngles(radians));
}

CATransform3D SCNNode::transform() const {
    return ::transform(position(), orientation(), scale());
}

void SCNNode::setTransform(const CATransform3D& t) {
    setPosition(translation(t));
    setOrientation(SCNQuaternion::of(t));
    // The lengths of the rows are the scale. They are never negative, so a mirroring does not come
    // back as one.
    setScale(SCNVector3(SCNVector3(t.m11, t.m12, t.m13).length(), SCNVector3(t.m21, t.m22, t.m23).length(),
                        SCNVector3(t.m31, t.m32, t.m33).length()));
}

CATransform3D SCNNode::worldTransform() const {
    return parent ? transform().concatenating(parent->worldTransform()) : transform();
}

void SCNNode::setWorldTransform(const CATransform3D& transform) {
    // Takes the parent's part out again: under a parent at x = 2, a wanted x of 5 becomes 3. The
    // parent's transform must be invertible, so no scale on the way up may be 0.
    setTransform(parent ? transform.concatenating(parent->worldTransform().inverted()) : transform);
}

// Look

void SCNNode::setHidden(bool isHidden) {
    if (hidden == isHidden) return;
    hidden = isHidden;
    didChange();
}

void SCNNode::setRenderingOrder(int renderingOrder) {
    if (order == renderingOrder) return;
    order = renderingOrder;
    didChange();
}

// Tree

void SCNNode::addChildNode(const Ref<SCNNode>& node) {
    // A node that is already here keeps its place among the children. One that holds this node
    // must not be added, or the ways up through the parents would never end.
    if (node->parent == this) return;
    node->removeFromParentNode();
    children.push_back(node);
    node->parent = this;
    didChange();
}

void SCNNode::removeFromParentNode() {
    if (!parent) return;
    SCNNode& former = *std::exchange(parent, nullptr);
    // The parent's list may hold the last reference; without this one the erase could destroy the
    // node while it is still at work.
    const Ref<SCNNode> self(this);
    std::erase(former.children, self);
    former.didChange();
}

void SCNNode::didChange() {
    for (const SCNNode* node = this; node; node = node->parent) {
        if (node->sceneDidChange) node->sceneDidChange();
    }
}

// Movement

void SCNNode::runAction(const SCNAction& action, const QString& key) {
    // Actions without a key run side by side; one with a key replaces its namesake, even if the
    // new one has nothing to do.
    if (!key.isEmpty()) removeAction(key);
    // The Run is shared because runActions works on a copy of the list: a sequence must remember
    // its progress in the one that stays.
    if (auto run = action.begin(*this))
        actions.push_back({key, Clock::current().mediaTime(), action.duration(),
                           std::make_shared<const SCNAction::Run>(std::move(run))});
    didChange();
}

bool SCNNode::hasAction(const QString& key) const {
    return std::ranges::find(actions, key, &Running::key) != actions.end();
}

void SCNNode::removeAction(const QString& key) {
    std::erase_if(actions, [&](const Running& running) { return running.key == key; });
}

void SCNNode::addAnimation(const CAAnimation& animation, const QString& key) {
    // Here an empty key counts like any other, so a second animation without a key replaces the
    // first.
    std::erase_if(animations, [&](const Animation& other) { return other.key == key; });
    animations.push_back({key, Clock::current().mediaTime(), animation.copy()});
    didChange();
}

void SCNNode::runActions(double time) {
    // What an action does may begin or end others.
    for (const Running& running : std::vector(actions))
        (*running.run)(*this, std::min(time - running.begin, running.duration));
    // Only after the run above, which is held at the duration, so that an action shows its exact
    // end before it goes.
    std::erase_if(actions, [&](const Running& running) { return time >= running.begin + running.duration; });
    std::erase_if(animations, [&](const Animation& each) { return time >= each.begin + each.animation->endTime(); });
    // A copy again, as actions may add or remove children; it also keeps them alive meanwhile.
    for (const auto& child : std::vector(children))
        child->runActions(time);
}

bool SCNNode::isMoving(double time) const {
    // Actions and animations count until runActions has dropped them, so without that call this
    // stays true.
    return !actions.empty() || !animations.empty() || ownPosition.isMoving(time) || ownOrientation.isMoving(time) ||
           ownScale.isMoving(time) || ownOpacity.isMoving(time) || (plane && plane->isMoving(time)) ||
           std::ranges::any_of(children, [time](const auto& child) { return child->isMoving(time); });
}

CATransform3D SCNNode::presentationTransform(double time) const {
    SCNVector3 size = ownScale.at(time);
    if (!animations.empty()) {
        LayerValues values;
        values.transform = CATransform3D::scale(size.x, size.y, size.z);
        for (const Animation& each : animations)
            each.animation->apply(time - each.begin, values);
        // Of what the animations do, only the scale along x and y is taken over. Each works on
        // what the one before left, beginning with the node's own size.
        size = {values.transform.m11, values.transform.m22, size.z};
    }
    return ::transform(ownPosition.at(time), ownOrientation.at(time), size);
}
