#include "Vantile/space/FocusSquare.h"

#include "platform/graphics/UIImage.h"
#include "platform/layers/CAAnimation.h"
#include "platform/scene/SCNPlane.h"

#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr double size = 0.17, closedSize = size * 0.97, thickness = 0.018, sideLength = 0.5;
constexpr double openLength = 0.2, openWay = 0.15, fillSide = 0.973;
constexpr double animationDuration = 0.7;
constexpr std::size_t evenedOut = 10;
constexpr double quarterTurn = std::numbers::pi / 2;

UIColor segmentColor() {
    return UIColor(1, 0.8, 0);
}
UIColor fillColor() {
    return UIColor(1, 0.9254902, 0.4117647);
}

// With its own curve and end.
void transact(double duration, const CAMediaTimingFunction& timing, const std::function<void()>& changes,
              std::function<void()> completion = {}) {
    SCNTransaction::begin();
    SCNTransaction::setAnimationDuration(duration);
    SCNTransaction::setAnimationTimingFunction(timing);
    SCNTransaction::setCompletionBlock(std::move(completion));
    changes();
    SCNTransaction::commit();
}

const SCNAction& pulse() {
    constexpr auto soft = CAMediaTimingFunction::easeInEaseOut();
    static const SCNAction action = SCNAction::repeatForever(
        SCNAction::sequence({SCNAction::fadeOpacity(0.4, 0.5, soft), SCNAction::fadeOpacity(1, 0.5, soft)}));
    return action;
}

} // namespace

// Half a side of the square. Opening moves it towards its corner.
class FocusSquare::Segment final : public SCNNode {
public:
    Segment(const QString& name, Alignment alignment, CGPoint place, double towardsCorner)
        : SCNNode(make<SCNPlane>(alignment == Alignment::horizontal ? sideLength : thickness,
                                 alignment == Alignment::horizontal ? thickness : sideLength, segmentColor()))
        , isHorizontal(alignment == Alignment::horizontal)
        , towardsCorner(towardsCorner) {
        this->name = name;
        setPosition({place.x, place.y, 0});
    }

    void open() {
        setLength(openLength);
        moveBy(openWay);
    }
    void close() {
        const double length = isHorizontal ? geometry()->width() : geometry()->height();
        setLength(sideLength);
        moveBy(-(sideLength / 2 - length / 2));
    }

private:
    void setLength(double length) { isHorizontal ? geometry()->setWidth(length) : geometry()->setHeight(length); }
    void moveBy(double way) {
        const double step = way * towardsCorner;
        setPosition(position() + (isHorizontal ? SCNVector3{step, 0, 0} : SCNVector3{0, step, 0}));
    }

    const bool isHorizontal;
    const double towardsCorner;
};

FocusSquare::FocusSquare()
    : positioningNode(make<SCNNode>()) {
    setOpacity(0);
    constexpr double middle = (sideLength - thickness) / 2, edge = sideLength - thickness / 2;
    const auto add = [this](const char* name, Alignment alignment, CGPoint place, double towardsCorner) {
        segments.push_back(make<Segment>(QString::fromLatin1(name), alignment, place, towardsCorner));
        positioningNode->addChildNode(segments.back());
    };
    add("s1", Alignment::horizontal, {-middle, -edge}, -1);
    add("s2", Alignment::horizontal, {middle, -edge}, 1);
    add("s3", Alignment::vertical, {-0.5, -0.25}, -1);
    add("s4", Alignment::vertical, {0.5, -0.25}, -1);
    add("s5", Alignment::vertical, {-0.5, 0.25}, 1);
    add("s6", Alignment::vertical, {0.5, 0.25}, 1);
    add("s7", Alignment::horizontal, {-middle, edge}, -1);
    add("s8", Alignment::horizontal, {middle, edge}, 1);

    fillPlane = make<SCNNode>(make<SCNPlane>(fillSide, fillSide, fillColor()));
    fillPlane->name = u"fillPlane"_s;
    fillPlane->setOpacity(0.001);
    const auto plus = UIImage::named(u"arFocusPlus"_s);
    plusPlane = make<SCNNode>(make<SCNPlane>(fillSide / 4, fillSide / 4, plus->cgImage(plus->size(), 2)));
    plusPlane->name = u"plusPlane"_s;
    plusPlane->setOpacity(0);
    positioningNode->addChildNode(fillPlane);
    positioningNode->addChildNode(plusPlane);
    positioningNode->setEulerAngles({quarterTurn, 0, 0});
    positioningNode->setScale(closedSize);
    addChildNode(positioningNode);
    showFloating();
}

void FocusSquare::setState(const State& next) {
    if (ownState.get() == next) return;
    ownState = next;
    if (!next.isDetecting()) {
        showFloating();
        return plusPlane->setOpacity(0);
    }
    if (const Ref<ARAnchor> plane = next.result->anchor) {
        closeSquare(!visitedPlanes.contains(plane));
        visitedPlanes.insert(plane);
    } else {
        openSquare();
    }
    track(*next.result, next.camera);
    plusPlane->setOpacity(shouldShowPlusPlane ? 1 : 0);
}

// Place

void FocusSquare::showFloating() {
    constexpr double ahead = -0.8;
    setTransform(CATransform3D::rotation(quarterTurn, 1, 0, 0).concatenating(CATransform3D::translation(0, 0, ahead)));
    const QString unhide = u"unhide"_s;
    if (!hasAction(unhide)) runAction(SCNAction::fadeIn(0.5), unhide);
    openSquare();
}

void FocusSquare::track(const ARRaycastResult& result, const Ref<ARCamera>& camera) {
    recentPositions.push_back(translation(result.worldTransform));
    if (recentPositions.size() > evenedOut) recentPositions.erase(recentPositions.begin());
    SCNVector3 sum;
    for (const SCNVector3& place : recentPositions)
        sum = sum + place;
    setPosition(sum * (1 / double(recentPositions.size())));
    setScale(distanceScale(camera));
    if (!camera) return;

    // Seen from above, it follows the head.
    constexpr double steep = std::numbers::pi * 3 / 8, seconds = 0.5;
    if (std::abs(camera->eulerAngles.x) > steep) {
        if (isChangingOrientation) return;
        isChangingOrientation = true;
        const double yaw = std::atan2(camera->transform.m11, camera->transform.m21);
        return turn(SCNQuaternion::rotation(yaw, {0, 1, 0}), isPointingDownwards ? 0 : seconds,
                    weakly(this, [](FocusSquare& self) {
                        self.isChangingOrientation = false;
                        self.isPointingDownwards = true;
                    }));
    }
    constexpr int updatesOfOrientation = 30;
    if (counterToNextOrientationUpdate == updatesOfOrientation || isPointingDownwards) {
        counterToNextOrientationUpdate = 0;
        isPointingDownwards = false;
        turn(SCNQuaternion::of(result.worldTransform), seconds);
    }
    ++counterToNextOrientationUpdate;
}

void FocusSquare::turn(const SCNQuaternion& orientation, double duration, std::function<void()> completion) {
    transact(duration, {}, [&] { setOrientation(orientation); }, std::move(completion));
}

// Far away it shrinks less than other things do.
double FocusSquare::distanceScale(const Ref<ARCamera>& camera) const {
    if (!camera) return 1;
    constexpr double near = 0.7;
    const double distance = (worldPosition() - translation(camera->transform)).length();
    return distance < near ? distance / near : 0.25 * distance + 0.825;
}

// Shape

void FocusSquare::openSquare() {
    if (isOpen || isAnimating) return;
    isOpen = isAnimating = true;
    constexpr double duration = animationDuration / 4;
    constexpr auto timing = CAMediaTimingFunction::easeOut();
    transact(
        duration, timing,
        [this] {
            positioningNode->setOpacity(1);
            for (const auto& segment : segments)
                segment->open();
        },
        weakly(this, [](FocusSquare& self) {
            self.positioningNode->runAction(pulse(), u"pulse"_s);
            self.isAnimating = false;
        }));
    transact(duration, timing, [this] { positioningNode->setScale(size); });
}

void FocusSquare::closeSquare(bool flashes) {
    if (!isOpen || isAnimating) return;
    isOpen = false;
    isAnimating = true;
    positioningNode->removeAction(u"pulse"_s);
    positioningNode->setOpacity(1);
    transact(
        animationDuration / 2, CAMediaTimingFunction::easeOut(), [this] { positioningNode->setOpacity(0.99); },
        weakly(this, [](FocusSquare& self) { self.closeSegments(); }));
    bounce();
    if (flashes) flash();
}

void FocusSquare::closeSegments() {
    transact(
        animationDuration / 4, CAMediaTimingFunction::easeOut(),
        [this] {
            for (const auto& segment : segments)
                segment->close();
        },
        weakly(this, [](FocusSquare& self) { self.isAnimating = false; }));
}

void FocusSquare::bounce() {
    positioningNode->setScale(closedSize);
    for (const char* path : {"transform.scale.x", "transform.scale.y", "transform.scale.z"}) {
        CAKeyframeAnimation animation(QString::fromLatin1(path));
        animation.values = {size, size * 1.15, size * 1.15, closedSize * 0.97, closedSize};
        animation.keyTimes = {0, 0.25, 0.5, 0.75, 1};
        animation.timingFunctions = {CAMediaTimingFunction::easeOut(), CAMediaTimingFunction::linear(),
                                     CAMediaTimingFunction::easeOut(), CAMediaTimingFunction::easeInEaseOut()};
        animation.duration = animationDuration;
        positioningNode->addAnimation(animation, animation.keyPath());
    }
}

void FocusSquare::flash() {
    constexpr double wait = animationDuration * 0.75, fade = animationDuration / 8, glow = animationDuration / 4;
    fillPlane->runAction(SCNAction::sequence(
        {SCNAction::wait(wait), SCNAction::fadeOpacity(0.25, fade), SCNAction::fadeOpacity(0.001, fade)}));
    const SCNAction shine = SCNAction::custom(glow, [](SCNNode& node, double elapsed) {
        const double t = elapsed / glow - 0.5;
        node.geometry()->setColor(UIColor::hsb(0.1333, 2.8 * t * t + 0.3, 1));
    });
    for (const auto& segment : segments)
        segment->runAction(SCNAction::sequence({SCNAction::wait(wait), shine}));
}
