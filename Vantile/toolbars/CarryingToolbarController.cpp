#include "Vantile/toolbars/CarryingToolbarController.h"

#include "PellamFoundation/Rects.h"
#include "platform/foundation/DispatchQueue.h"

// Whoever holds something for long, or carries it out of the list, wants to see the page.
void CarryingToolbarController::peelOffInteractionDidBegin(PeelOffInteraction& interaction) {
    constexpr double pause = 0.8;
    DispatchQueue::main().asyncAfter(pause, weakly(this, [weak = Weak<PeelOffInteraction>(&interaction)](auto& self) {
                                         const auto living = weak.lock();
                                         if (!living || !living->isHolding()) return;
                                         self.setPeelStarted(true);
                                         // The page has come to light beneath it.
                                         self.peelOffInteractionDidMove(living->frame());
                                     }));
}

void CarryingToolbarController::peelOffInteractionDidMove(const CGRect& frame) {
    const CGRect list = view()->convertTo(nullptr, view()->bounds());
    if (center(frame).y < list.minY() || center(frame).x > list.maxX()) setPeelStarted(true);
    isOverPage = peelStarted && showCarried(frame);
}

void CarryingToolbarController::peelOffInteractionWasCancelled() {
    isOverPage = false;
    showCarried(CGRect::null());
    setPeelStarted(false);
}

void CarryingToolbarController::peelOffInteractionDidEnd(const Ref<Object>& thing, const CGRect& frame, double angle) {
    if (std::exchange(isOverPage, false)) drop(thing, frame, angle);
    setPeelStarted(false);
}

void CarryingToolbarController::setPeelStarted(bool hasStarted) {
    if (peelStarted == hasStarted) return;
    peelStarted = hasStarted;
    // In a part of the screen it covers nothing.
    if (parent()) return;
    controlViewsMap.at(currentControl())->requestsFullScreen = hasStarted;
    // With the shadow of the sheet.
    presentationController()->containerView()->setAlpha(hasStarted ? 0 : 1);
}
