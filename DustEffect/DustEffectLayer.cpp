/*
 * Steps the phase of each picture on with a display link and lets go of those that are done. The
 * link lives only while there are pictures and the layer is shown; updateTimer() settles this
 * whenever either may have changed.
 */
#include "DustEffect/DustEffectLayer.h"

#include "DustEffect/DustCloud.h"
#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/graphics/UIImage.h"

DustEffectLayer::~DustEffectLayer() {
    if (timer) timer->invalidate();
}

void DustEffectLayer::addItem(const Ref<UIImage>& image, const CGRect& frame) {
    // DustCloud divides by the whole points of the frame, so less than one is refused.
    if (!image || !image->cgImage() || frame.width() < 1 || frame.height() < 1) return;
    items.push_back(make<DustCloud>(image->cgImage()->pixels(), frame));
    addSublayer(items.back());
    items.back()->setPhase(0);
    updateTimer();
}

void DustEffectLayer::updateTimer() {
    const bool isNeeded = !items.empty() && isShown();
    if (isNeeded == bool(timer)) return;
    if (isNeeded) {
        timer = make<CADisplayLink>(weakly(this, [](DustEffectLayer& self, const CADisplayLink&) { self.tick(); }));
    } else {
        std::exchange(timer, nullptr)->invalidate();
        // The next tick then measures from 0, as a rule far more than 0.2 seconds, and takes the
        // usual step.
        lastTick = 0;
    }
}

void DustEffectLayer::tick() {
    constexpr double usualStep = 0.016, shortestStep = 0.001, longestStep = 0.2;
    const double now = Clock::current().mediaTime(), measured = now - std::exchange(lastTick, now);
    // After a pause the dust goes on from where it was.
    const double step = measured > shortestStep && measured < longestStep ? measured : usualStep;
    for (const Ref<DustCloud>& item : items) {
        item->setPhase(item->phase() + animationSpeed * step);
        if (item->phase() >= DustCloud::lastPhase) item->removeFromSuperlayer();
    }
    std::erase_if(items, [](const Ref<DustCloud>& item) { return item->phase() >= DustCloud::lastPhase; });
    updateTimer();
    // This comes last, because the receiver may take the layer out of the tree here.
    if (items.empty() && becameEmpty) becameEmpty();
}
