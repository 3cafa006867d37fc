/*
 * Lifts a copy of a view's sticker into the window, lets it follow the finger or the mouse, and
 * tells the delegate as it goes. The long press and the mouse drag both end up in `follow`, which
 * peels off at the start, moves the sticker meanwhile and lays it down at the end. Pinching and
 * rotating change `scale` and `angle`, from which `place` makes one transform. `stickerView` is
 * set from `peelOff` until the way down is over, and nothing else can be peeled off before that.
 */
#include "Vantile/canvas/PeelOffInteraction.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/StickerView.h"
#include "Vantile/rendering/GestureStates.h"
#include "platform/foundation/Clock.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIRotationGestureRecognizer.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UITouch.h"
#include "platform/ui/UIWindow.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double degreesOfRadian = 180 / std::numbers::pi;
// After the press that it takes to peel something off.
constexpr double slowestClick = 0.2;

} // namespace

PeelOffInteraction::PeelOffInteraction(std::function<Sticker()> sticker)
    : sticker(std::move(sticker))
    , gestureRecognizer(make<UILongPressGestureRecognizer>(this, &PeelOffInteraction::held))
    , mouseDrag(make<UIPanGestureRecognizer>(this, &PeelOffInteraction::dragged))
    , pinchGestureRecognizer(make<UIPinchGestureRecognizer>(this, &PeelOffInteraction::pinchGesture))
    , rotationGestureRecognizer(make<UIRotationGestureRecognizer>(this, &PeelOffInteraction::rotationGesture)) {
    gestureRecognizer->minimumPressDuration = 0.2;
    gestureRecognizer->delegate = this;
    mouseDrag->mouseThreshold = 8;
    mouseDrag->delegate = this;
    pinchGestureRecognizer->delegate = this;
    rotationGestureRecognizer->delegate = this;
}

// Its list may go while a finger still has a sticker up.
PeelOffInteraction::~PeelOffInteraction() {
    // `release` finds the window as the superview of the sticker, so it has to come before the
    // sticker is removed. The other way round, the two recognizers would stay on the window.
    if (!stickerView) return;
    release();
    stickerView->removeFromSuperview();
}

void PeelOffInteraction::willMoveToView(UIView*) {
    if (!view()) return;
    view()->removeGestureRecognizer(gestureRecognizer);
    view()->removeGestureRecognizer(mouseDrag);
}

void PeelOffInteraction::didMoveToView(UIView* view) {
    if (!view) return;
    view->addGestureRecognizer(gestureRecognizer);
    view->addGestureRecognizer(mouseDrag);
}

// The mouse drag takes a touch of a mouse on a wide screen and no other. The other recognizers
// take every touch, so a long press with the mouse works as well.
bool PeelOffInteraction::shouldReceiveTouch(const UIGestureRecognizer& own, const UITouch& touch) {
    return &own != mouseDrag.get() || (touch.isMouse() && UIScreen::main().isWide());
}

// Pans of others, such as that of a scrolling list, wait until the press and the mouse drag have
// failed. `mouseDrag` is left out as the other one, or it would have to wait for the long press.
bool PeelOffInteraction::shouldBeRequiredToFailBy(const UIGestureRecognizer& own, const UIGestureRecognizer& other) {
    const bool isOwn = &own == gestureRecognizer.get() || &own == mouseDrag.get();
    return isOwn && &other != mouseDrag.get() && dynamic_cast<const UIPanGestureRecognizer*>(&other) != nullptr;
}

bool PeelOffInteraction::isHolding() const {
    return stickerView && stickerView->isPeeledOff();
}

void PeelOffInteraction::held(UILongPressGestureRecognizer& press) {
    follow(press, press.locationIn(nullptr));
}

// The drag begins after the mouse has already moved a little. Less its translation, the location
// is where it started: at x = 108, moved by 8, that is 100. So the sticker is held at the point
// that was pressed.
void PeelOffInteraction::dragged(UIPanGestureRecognizer& pan) {
    follow(pan, pan.locationIn(nullptr) - pan.translationIn(nullptr));
}

// `pressed` counts at the beginning alone. Later calls go by the location of the gesture.
void PeelOffInteraction::follow(const UIGestureRecognizer& gesture, CGPoint pressed) {
    if (hasBegun(gesture)) return peelOff(pressed);
    if (!isHolding()) return;
    if (isOver(gesture)) {
        // `taken` is empty once the sticker has moved, so a click is a press that never moved and
        // ended soon. Let go 0.15 seconds after peeling off, it is a click; after 0.25 it is not.
        const bool isClick = taken && Clock::current().mediaTime() - *taken < slowestClick;
        layDown(isCancelled(gesture));
        if (isClick && clicked && !isCancelled(gesture)) clicked();
        return;
    }
    taken.reset();
    stickerView->setCenter(gesture.locationIn(nullptr) - offset);
    if (const auto told = delegate.lock()) told->peelOffInteractionDidMove(frame());
}

void PeelOffInteraction::peelOff(CGPoint pressed) {
    // The last one is still on its way down.
    if (stickerView || !view() || !view()->window()) return;
    // Asked anew each time, as the view may show something else by now. Without an image it ends
    // here, before anything is seen to change.
    peeled = sticker();
    if (!peeled.image) return;
    const CGRect place = aspectFitRect(view()->bounds(), aspectRatio(peeled.image));
    stickerView = make<StickerView>(peeled.image, view()->convertTo(nullptr, place), true);
    taken = Clock::current().mediaTime();
    scale = 1;
    angle = 0;
    angleMagnet.release();
    const Ref<UIWindow> window(view()->window());
    window->addSubview(stickerView);
    // These two belong on the window, as the second finger may come down far from the small view
    // in the list.
    window->addGestureRecognizer(pinchGestureRecognizer);
    window->addGestureRecognizer(rotationGestureRecognizer);
    stickerView->setPeeled(true);
    offset = pressed - stickerView->center();
    // The view hides while its copy is up, and is shown again when `layDown` has finished. The
    // delegate is told last, when `frame` and `isHolding` can already be asked.
    view()->setAlpha(0);
    if (const auto told = delegate.lock()) told->peelOffInteractionDidBegin(*this);
}

void PeelOffInteraction::release() {
    UIView* const window = stickerView->superview();
    if (!window) return;
    window->removeGestureRecognizer(pinchGestureRecognizer);
    window->removeGestureRecognizer(rotationGestureRecognizer);
}

// Puts the sticker down in an animation and cleans up when that is over. The recognizers go first,
// so that no pinch changes the sticker on its way. After a cancelled gesture the delegate is not
// asked whether it may drop.
void PeelOffInteraction::layDown(bool isCancelled) {
    release();
    const auto told = delegate.lock();
    if (isCancelled && told) told->peelOffInteractionWasCancelled();
    if (isCancelled || (told && !told->peelOffInteractionMayDrop())) goBack();
    stickerView->setPeeled(false, weakly(this, [isCancelled, cell = Weak<UIView>(view())](PeelOffInteraction& self) {
                               if (const auto living = cell.lock()) living->setAlpha(1);
                               // `frame` reads `stickerView`, so it is asked before that is
                               // emptied. That in turn comes before the delegate is told, which
                               // then finds nothing held.
                               const CGRect place = self.frame();
                               const Ref<StickerView> floating = std::exchange(self.stickerView, nullptr);
                               if (const auto told = self.delegate.lock(); told && self.peeled.model && !isCancelled)
                                   told->peelOffInteractionDidEnd(self.peeled.model, place, self.angle);
                               floating->removeFromSuperview();
                           }));
}

void PeelOffInteraction::goBack() {
    UIView::animate(StickerView::peelingTime, [floating = stickerView, cell = Ref<UIView>(view())] {
        floating->setTransform({});
        floating->setCenter(cell->convertTo(nullptr, ::center(cell->bounds())));
    });
}

// The recognizer is set back to 1 after each step, so that it tells what is new since the last
// one. Two steps of 1.1 make 1.21; without this, earlier ones would count again.
void PeelOffInteraction::pinchGesture(UIPinchGestureRecognizer& pinch) {
    if (!isHolding()) return;
    scale *= pinch.scale();
    pinch.setScale(1);
    place();
}

// Works like the pinch, but adds up degrees, and the magnet decides how much of the turn is taken
// over. 170 and 20 more make 190, which is kept as -170.
void PeelOffInteraction::rotationGesture(UIRotationGestureRecognizer& rotation) {
    if (!isHolding()) return;
    const double wanted = rotation.rotation() * degreesOfRadian;
    rotation.setRotation(0);
    // Between -180 and 180.
    angle = std::remainder(
        angle +
            angleMagnet.pull(wanted, [&](double way) { return angleSnap(angle, std::remainder(angle + way, 360)); }),
        360);
    place();
}

void PeelOffInteraction::place() {
    stickerView->setTransform(CGAffineTransform::rotation(angle / degreesOfRadian).scaledBy(scale, scale));
}

// The bounds know nothing of the transform, so the scale is put in here: 80 by 60 at 1.5 gives 120
// by 90. The angle is left out, and the delegate gets it separately.
CGRect PeelOffInteraction::frame() const {
    return centered({{}, stickerView->bounds().size * scale}, stickerView->center());
}
