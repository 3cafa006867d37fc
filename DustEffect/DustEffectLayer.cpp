#include "DustEffect/DustEffectLayer.h"

#include "DustEffect/DustDrawing.h"
#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/graphics/UIImage.h"

DustEffectLayer::~DustEffectLayer() {
    if (timer) timer->invalidate();
}

void DustEffectLayer::addItem(const Ref<UIImage>& image, const CGRect& frame) {
    const QSize grains(int(frame.width()), int(frame.height()));
    if (!image || !image->cgImage() || grains.isEmpty()) return;
    const QImage picture = image->cgImage()
                               ->pixels()
                               .convertToFormat(QImage::Format_ARGB32_Premultiplied)
                               .scaled(grains * DustDrawing::grain, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    items.push_back({picture, frame, make<CALayer>()});
    addSublayer(items.back().layer);
    items.back().show();
    updateTimer();
}

void DustEffectLayer::Item::show() const {
    layer->setDrawing(std::make_shared<DustDrawing>(picture, frame, phase));
}

void DustEffectLayer::updateTimer() {
    const bool isNeeded = !items.empty() && isShown();
    if (isNeeded == bool(timer)) return;
    if (isNeeded) {
        timer = make<CADisplayLink>(weakly(this, [](DustEffectLayer& self, const CADisplayLink&) { self.tick(); }));
    } else {
        std::exchange(timer, nullptr)->invalidate();
        lastTick = 0;
    }
}

void DustEffectLayer::tick() {
    constexpr double usualStep = 0.016, shortestStep = 0.001, longestStep = 0.2;
    const double now = Clock::current().mediaTime(), measured = now - std::exchange(lastTick, now);
    // After a pause the dust goes on from where it was.
    const double step = measured > shortestStep && measured < longestStep ? measured : usualStep;
    for (Item& item : items) {
        item.phase += animationSpeed * step;
        if (item.phase < DustDrawing::lastPhase) {
            item.show();
        } else {
            item.layer->removeFromSuperlayer();
        }
    }
    std::erase_if(items, [](const Item& item) { return item.phase >= DustDrawing::lastPhase; });
    updateTimer();
    if (items.empty() && becameEmpty) becameEmpty();
}
