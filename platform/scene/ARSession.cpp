/*
 * Moves an eye through the photographed room and makes one frame per picture. Turns and walks go
 * through moveTo, which stops the eye where the photo would no longer fill its view, and a change
 * of the eye calls wake, which asks for pictures until things have come to rest. advance takes the
 * next part of a walk, makes the frame and tells the delegate about tracking; it does nothing
 * until there are both a run and a photo, in either order.
 */
#include "platform/scene/ARSession.h"

#include "platform/foundation/DispatchQueue.h"

#include <cmath>
#include <numbers>

namespace {

// Whatever evens out the last frames has as many equal ones by then.
constexpr int restingFrames = 40;

// Upright on the wall.
const CATransform3D& onWall() {
    static const CATransform3D turn = CATransform3D::rotation(std::numbers::pi / 2, 1, 0, 0);
    return turn;
}

} // namespace

ARSession::ARSession()
    : floor(make<ARPlaneAnchor>(CATransform3D()))
    , wall(make<ARPlaneAnchor>(onWall())) {}

void ARSession::run() {
    isRunning = true;
    knownFor = 0;
    wake();
}

void ARSession::pause() {
    isRunning = false;
}

void ARSession::wake() {
    restingIn = restingFrames;
    if (eyeDidMove) eyeDidMove();
}

bool ARSession::advance() {
    if (!isRunning || !ownRoom) return false;
    if (const double way = std::hypot(stillAhead, stillToTheRight); way > 0) {
        // A fifth of what is left goes into each frame, so a walk of 1 m begins with 0.2, 0.16 and
        // 0.128 m. Below 2 mm the rest goes at once, or it would never end.
        constexpr double part = 0.2, tiny = 0.002;
        const double step = way < tiny ? 1 : part;
        const double ahead = stillAhead * step, aside = stillToTheRight * step;
        stillAhead -= ahead;
        stillToTheRight -= aside;
        Eye next = eye;
        next.position = next.position + SCNVector3(aside * std::cos(eye.yaw) - ahead * std::sin(eye.yaw), 0,
                                                   -aside * std::sin(eye.yaw) - ahead * std::cos(eye.yaw));
        // Where the photo stops the eye the rest of the walk is dropped, or it would push against
        // the edge in later frames.
        if (!moveTo(next)) stillAhead = stillToTheRight = 0;
    }
    using State = ARCamera::TrackingState;
    const auto before = frame ? frame->camera->trackingState : State::limited;
    const auto state = ++knownFor > 1 ? State::normal : State::limited;
    frame = make<ARFrame>(make<ARCamera>(eye, state));
    // The first frame after run or a new photo is limited, the next one normal. The first is told
    // even if the frame before it was limited, too.
    if (state != before || knownFor == 1) {
        if (const auto told = delegate.lock()) told->cameraDidChangeTrackingState(*frame->camera);
    }
    // Without another wake this is true 39 times and false at the 40th.
    return --restingIn > 0;
}

// The room

void ARSession::setPhoto(const Ref<CGImage>& photo) {
    // Must be read before lookAround, which fills ownRoom: a first photo interrupts nothing.
    const bool isKnown = ownRoom.has_value();
    lookAround(photo, viewRatio);
    knownFor = 0;
    if (const auto told = delegate.lock(); told && isKnown) told->sessionWasInterrupted();
}

void ARSession::setViewRatio(double ratio) {
    // Views that move are no others.
    constexpr double tiny = 1e-3;
    // Put this way round, the test refuses NaN as well as zero and less.
    if (!(ratio > 0) || std::abs(ratio - viewRatio) < tiny) return;
    viewRatio = ratio;
    if (ownRoom) lookAround(ownRoom->photo, ratio);
}

// The photo comes by value because setViewRatio hands over the one inside ownRoom, which emplace
// destroys before the new room is built.
void ARSession::lookAround(Ref<CGImage> photo, double ratio) {
    ownRoom.emplace(std::move(photo), ratio);
    eye = ownRoom->firstEye;
    stillAhead = stillToTheRight = 0;
    wake();
    // Most things are put on the floor.
    constexpr double lower = -0.3;
    turn(0, lower);
}

// As far as the photo allows.
bool ARSession::moveTo(const Eye& next) {
    if (next == eye || !ownRoom) return false;
    const auto part = [&](double progress) {
        return Eye{mixed(eye.position, next.position, progress), mixed(eye.yaw, next.yaw, progress),
                   mixed(eye.pitch, next.pitch, progress)};
    };
    double possible = 0;
    if (ownRoom->isWithin(next)) {
        possible = 1;
    } else {
        // Five halvings find how much of the way is allowed, to about 3 percent. If 0.6 of it is,
        // 0.5 fits, 0.75 and 0.625 do not, 0.5625 and 0.59375 do.
        for (double step = 0.5; step > 0.02; step /= 2)
            if (ownRoom->isWithin(part(possible + step))) possible += step;
    }
    if (possible == 0) return false;
    eye = part(possible);
    wake();
    return possible == 1;
}

// Along the edge of the photo it still goes on the other way.
void ARSession::turn(double left, double up) {
    moveTo({eye.position, eye.yaw + left, eye.pitch});
    moveTo({eye.position, eye.yaw, eye.pitch + up});
}

void ARSession::walk(double ahead, double toTheRight) {
    stillAhead += ahead;
    stillToTheRight += toTheRight;
    wake();
}

// Rays

std::vector<Ref<ARRaycastResult>> ARSession::raycast(const ARRaycastQuery& query) const {
    const auto hit = ownRoom ? ownRoom->hit(query.origin, query.direction) : std::nullopt;
    if (!hit) return {};
    const auto [x, y, z] = hit->place;
    const CATransform3D place = CATransform3D::translation(x, y, z);
    return {make<ARRaycastResult>(hit->isOnWall ? onWall().concatenating(place) : place, hit->isOnWall ? wall : floor)};
}

Ref<ARTrackedRaycast> ARSession::trackedRaycast(const ARRaycastQuery& query,
                                                std::function<void(const std::vector<Ref<ARRaycastResult>>&)> update) {
    auto results = raycast(query);
    if (results.empty()) return nullptr;
    const auto tracked = make<ARTrackedRaycast>();
    // The block holds the raycast, which so lives until then; stopping it earlier keeps update
    // from being called.
    DispatchQueue::main().async([tracked, results = std::move(results), update = std::move(update)] {
        if (!tracked->isStopped()) update(results);
    });
    return tracked;
}
