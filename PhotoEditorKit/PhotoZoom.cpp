#include "PhotoEditorKit/PhotoZoom.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"

namespace {

constexpr double closest = 6, nearlyWhole = 1.001;
constexpr double zoomOutDuration = 0.25;

// How far the middle of a picture may go from its place at rest, which lies `offset` beside the middle of the view.
// What reaches over the view by `overflow` leaves no gap there.
double held(double way, double offset, double overflow) {
    const double center = std::copysign(std::max(std::abs(offset) - overflow, 0.0), offset);
    return std::clamp(offset + way, center - overflow, center + overflow) - offset;
}

} // namespace

PhotoZoom::PhotoZoom(const Ref<MetalImageView>& photo)
    : photo(photo)
    , pinch(make<UIPinchGestureRecognizer>(this, &PhotoZoom::pinched))
    , pan(make<UIPanGestureRecognizer>(this, &PhotoZoom::panned)) {
    pan->maximumNumberOfTouches = 2;
    photo->addGestureRecognizer(pinch);
    photo->addGestureRecognizer(pan);
    photo->onWheel = weakly(this, [](PhotoZoom& self, CGPoint way) { self.wheeled(way); });
}

PhotoZoom::~PhotoZoom() {
    if (link) link->invalidate();
}

void PhotoZoom::setFingersToMove(int count) {
    pan->minimumNumberOfTouches = count;
}

void PhotoZoom::apply(double scale, CGPoint pan) {
    const CGRect room = photo->bounds().inset(covered), whole = photo->displayedRect(scale, {});
    zoomed = scale > nearlyWhole;
    if (whole.isNull()) return photo->setZoom(scale, {});
    photo->setZoom(scale,
                   {held(pan.x, whole.midX() - room.midX(), std::max(0.0, (whole.width() - room.width()) / 2)),
                    held(pan.y, whole.midY() - room.midY(), std::max(0.0, (whole.height() - room.height()) / 2))});
    if (onChange) onChange();
}

void PhotoZoom::reset() {
    apply(1, {});
    photo->requestRender();
}

void PhotoZoom::roomGrew(double factor) {
    if (zoomed) apply(photo->zoomScale(), photo->panInPoints() * factor);
}

void PhotoZoom::pinched(UIPinchGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const State state = recognizer.state();
    if (state == State::began) {
        startScale = photo->zoomScale();
        wantedPan = photo->panInPoints();
        isPinching = true;
    } else if (state != State::changed) {
        isPinching = false;
    }
    setGesturing(isPinching || isPanning);
    if (!isPinching) return;

    const double scale = std::clamp(startScale * recognizer.scale(), 1.0, closest);
    const double growth = scale / photo->zoomScale();
    // What is between the fingers stays there.
    const CGRect whole = photo->displayedRect(1, {});
    const CGPoint fingers = recognizer.locationIn(photo.get()) - CGPoint{whole.midX(), whole.midY()};
    wantedPan = wantedPan * growth + fingers * (1 - growth);
    apply(scale, wantedPan);
}

void PhotoZoom::panned(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const State state = recognizer.state();
    // There is nothing to move in a photo that is seen as a whole.
    isPanning = (zoomed || isPinching) && (state == State::began || state == State::changed);
    setGesturing(isPinching || isPanning);
    if (isPanning) {
        if (!isPinching) wantedPan = photo->panInPoints();
        wantedPan = wantedPan + recognizer.translationIn(photo.get());
        apply(photo->zoomScale(), wantedPan);
    }
    recognizer.setTranslation({}, photo.get());
}

void PhotoZoom::wheeled(CGPoint way) {
    if (!zoomed || gesturing || link) return;
    apply(photo->zoomScale(), photo->panInPoints() - way);
    photo->requestRender();
}

void PhotoZoom::setGesturing(bool isGesturing) {
    if (isGesturing == gesturing) return;
    gesturing = isGesturing;
    if (!gesturing && !zoomed) apply(1, {});
    if (onGesture) onGesture(gesturing);
    photo->requestRender();
}

void PhotoZoom::zoomOut(std::function<void()> completion) {
    if (link) return;
    if (!zoomed) return completion();
    const double start = Clock::current().mediaTime(), scale = photo->zoomScale();
    const CGPoint pan = photo->panInPoints();
    link = make<CADisplayLink>([=, weak = Weak<PhotoZoom>(this)](const CADisplayLink&) {
        const auto self = weak.lock();
        if (!self) return;
        const double part = std::clamp((Clock::current().mediaTime() - start) / zoomOutDuration, 0.0, 1.0);
        const double eased = part * part * (3 - 2 * part);
        self->apply(scale + (1 - scale) * eased, pan * (1 - eased));
        if (part < 1) return;
        std::exchange(self->link, nullptr)->invalidate();
        self->reset();
        completion();
    });
}
