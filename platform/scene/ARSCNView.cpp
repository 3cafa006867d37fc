/*
 * Shows a scene of flat nodes in front of a photographed room by giving ordinary layers
 * perspective transforms. Changes to the scene or the eye call wake(), which starts the display
 * link; each tick moves the eye, runs actions, asks the delegate, and then places first the room
 * and then the planes. The link pauses itself once nothing moves. Finding nodes at a point and
 * casting rays use the same lens as the drawing, so they agree with what is seen.
 */
#include "platform/scene/ARSCNView.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/Projection.h"
#include "platform/layers/draw.h"
#include "platform/scene/SCNPlane.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <tuple>

namespace {

// From what lies before an eye to the points around the middle of a view, flattened with perspective.
CATransform3D lens(double height) {
    // The distance at which half the field of view spans half the height. With f = 1000, a point
    // at (0.5, 0.2, -2) becomes x 500, y -200 and w 2, so it appears 250 right of the middle and
    // 100 above it. The sign in m22 is there because y points down in a view.
    const double f = height / 2 / std::tan(RoomPhoto::fieldOfView / 2);
    CATransform3D result;
    result.m11 = f;
    result.m22 = -f;
    result.m33 = result.m44 = 0;
    result.m34 = -1;
    return result;
}

// Repeats the placing that showPlanes() does, but as a calculation that leaves the layer
// untouched.
QTransform onto(const CALayer& layer, const CATransform3D& toView, CGSize view) {
    LayerValues values;
    values.bounds = layer.bounds();
    values.anchorPoint = layer.anchorPoint();
    values.position = {view.width / 2, view.height / 2};
    values.transform = toView;
    return projection(values);
}

} // namespace

ARSCNView::ARSCNView(const CGRect& frame)
    : UIView(frame)
    , session(make<ARSession>())
    , rootNode(make<SCNNode>())
    , pointOfView(make<SCNNode>())
    , stage(make<CALayer>())
    , floor(make<CALayer>())
    , wall(make<CALayer>()) {
    stage->setMasksToBounds(true);
    layer()->insertSublayer(stage, 0);
    for (const auto& part : {wall, floor}) {
        // With the anchor in the corner, the transform starts from the layer's own origin, and the
        // position can be the middle of the view, where the lens has its centre.
        part->setAnchorPoint({0, 0});
        stage->addSublayer(part);
    }
    rootNode->addChildNode(pointOfView);
    // Held weakly, so that the node and the session do not keep the view alive through their
    // callbacks.
    const auto wakeUp = weakly(this, [](ARSCNView& self) { self.wake(); });
    rootNode->sceneDidChange = wakeUp;
    session->eyeDidMove = wakeUp;
    link = make<CADisplayLink>(weakly(this, [](ARSCNView& self, const CADisplayLink&) { self.showPicture(); }));
    link->setPaused(true);
}

ARSCNView::~ARSCNView() {
    link->invalidate();
    // Others may hold on to the node and the session longer than the view lives.
    rootNode->sceneDidChange = nullptr;
    session->eyeDidMove = nullptr;
}

void ARSCNView::didMoveToWindow() {
    wake();
}

void ARSCNView::layoutSubviews() {
    const CGSize size = bounds().size;
    stage->setFrame({{}, size});
    if (size.height > 0) session->setViewRatio(size.width / size.height);
    for (const auto& part : {wall, floor})
        part->setPosition({size.width / 2, size.height / 2});
    wake();
}

void ARSCNView::wake() {
    hasChanged = true;
    link->setPaused(!window());
}

void ARSCNView::showPicture() {
    // Cleared first, so that a wake() from an action or the delegate during this picture asks for
    // another one.
    hasChanged = false;
    const double now = Clock::current().mediaTime();
    const bool eyeMoves = session->advance();
    if (const auto& frame = session->currentFrame()) pointOfView->setTransform(frame->camera->transform);
    rootNode->runActions(now);
    if (const auto told = delegate.lock()) told->willShowPicture();
    // Worked out only after the actions and the delegate, since both may still move the point of
    // view.
    showRoom(toView(now));
    showPlanes(shownNodes(now));
    link->setPaused(!window() || (!eyeMoves && !hasChanged && !rootNode->isMoving(now)));
}

CATransform3D ARSCNView::toView(double time) const {
    // From the room into the eye's own space, and from there through the lens.
    return pointOfView->presentationTransform(time).inverted().concatenating(lens(bounds().height()));
}

void ARSCNView::showRoom(const CATransform3D& toView) {
    const auto& room = session->room();
    if (!room) return;
    const auto show = [&](CALayer& layer, const RoomPhoto::Part& part) {
        const double height = room->photo->height();
        layer.setContents(room->photo);
        // Both parts share one photo and cut out their strip in fractions of its height: rows 1200
        // to 2000 of 2000 start at 0.6 and take up 0.4.
        layer.setContentsRect({0, part.pixels.minY() / height, 1, part.pixels.height() / height});
        layer.setBounds({{}, part.pixels.size});
        layer.setTransform(part.toRoom.concatenating(toView));
    };
    show(*floor, room->onFloor());
    show(*wall, room->onWall());
}

void ARSCNView::collect(const Ref<SCNNode>& node, const CATransform3D& toRoom, double opacity, double time,
                        std::vector<Shown>& shown) const {
    // Leaves out the children as well.
    if (node->isHidden()) return;
    const CATransform3D place = node->presentationTransform(time).concatenating(toRoom);
    const double whole = opacity * node->presentationOpacity(time);
    if (const auto& plane = node->geometry()) {
        // `toView` leads only into the room for now; shownNodes() adds the way to the view.
        // Transparency counts for this plane alone, while opacity is handed down: 0.5 within 0.5
        // gives 0.25.
        shown.push_back({node, shown.size(), plane->transformFromLayer(time).concatenating(place),
                         whole * plane->transparency(),
                         (translation(place) - translation(pointOfView->presentationTransform(time))).length()});
    }
    for (const auto& child : node->childNodes())
        collect(child, place, whole, time, shown);
}

std::vector<ARSCNView::Shown> ARSCNView::shownNodes(double time) const {
    std::vector<Shown> shown;
    collect(rootNode, {}, 1, time, shown);
    std::ranges::sort(shown, std::ranges::less(), [](const Shown& each) {
        // Lower rendering orders come first, then what is farther away, so that nearer planes
        // cover it: distances 3 and 1 sort as -3 and -1. The place in the tree settles ties, which
        // this sort would otherwise leave open.
        return std::tuple(each.node->renderingOrder(), -each.distance, each.place);
    });
    const CATransform3D way = toView(time);
    for (Shown& each : shown)
        each.toView = each.toView.concatenating(way);
    return shown;
}

void ARSCNView::showPlanes(const std::vector<Shown>& shown) {
    const CGSize size = bounds().size;
    std::vector<Ref<CALayer>> present;
    for (const Shown& each : shown) {
        for (const auto& layer : each.node->geometry()->layers()) {
            layer->setPosition({size.width / 2, size.height / 2});
            layer->setTransform(each.toView);
            layer->setOpacity(each.opacity);
            // The height decides what covers what, so layers already on the stage need not be put
            // in again when the order changes. Counting from 1 keeps them above the floor and the
            // wall.
            layer->setZPosition(double(present.size() + 1));
            if (layer->superlayer() != stage.get()) stage->addSublayer(layer);
            present.push_back(layer);
        }
    }
    // Those shown last time and missing now belong to nodes that were hidden or taken out.
    for (const auto& layer : planes)
        if (std::ranges::find(present, layer) == present.end()) layer->removeFromSuperlayer();
    planes = std::move(present);
}

// Places

CGPoint ARSCNView::projectPoint(const SCNVector3& point) const {
    const CATransform3D t = toView(Clock::current().mediaTime());
    const SCNVector3 seen = mapped(point, t);
    // How far the point lies ahead of the eye; dividing by it makes distant things small.
    const double w = point.x * t.m14 + point.y * t.m24 + point.z * t.m34 + t.m44;
    return {bounds().width() / 2 + seen.x / w, bounds().height() / 2 + seen.y / w};
}

std::vector<Ref<SCNNode>> ARSCNView::nodesAt(CGPoint point) const {
    std::vector<Ref<SCNNode>> found;
    // Backwards through the drawing order, so the frontmost node comes first.
    for (const Shown& each : shownNodes(Clock::current().mediaTime()) | std::views::reverse) {
        const CALayer& surface = *each.node->geometry()->layers().front();
        const QTransform there = onto(surface, each.toView, bounds().size);
        // The point is taken back into the layer's own flat space, where a tilted plane is a plain
        // rectangle again.
        if (surface.bounds().contains(mapped(point, inverted(there)))) found.push_back(each.node);
    }
    return found;
}

std::optional<ARRaycastQuery> ARSCNView::raycastQuery(CGPoint point) const {
    if (!session->currentFrame() || bounds().isEmpty()) return std::nullopt;
    const CATransform3D eye = session->currentFrame()->camera->transform;
    const double f = lens(bounds().height()).m11;
    // The lens in reverse: with f = 1000, a point 250 right of the middle and 100 above it gives
    // (0.25, 0.1, -1). The direction is not brought to length 1.
    const SCNVector3 ahead{(point.x - bounds().width() / 2) / f, (bounds().height() / 2 - point.y) / f, -1};
    const SCNVector3 origin = translation(eye);
    // Subtracting the origin takes the eye's position out again and leaves only its turning.
    return ARRaycastQuery{origin, mapped(ahead, eye) - origin};
}

// Pictures

LayerTree ARSCNView::scene() const {
    return snapshot(*stage);
}

QImage ARSCNView::picture(double scale) const {
    const CGSize size = bounds().size;
    QImage picture(int(std::lround(size.width * scale)), int(std::lround(size.height * scale)),
                   QImage::Format_ARGB32_Premultiplied);
    ::draw(scene(), 0, picture, scale, {{}, size});
    return picture;
}
