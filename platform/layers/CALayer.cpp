#include "platform/layers/CALayer.h"

#include "platform/foundation/Clock.h"
#include "platform/layers/CATransaction.h"
#include "platform/layers/LayerTree.h"
#include "platform/layers/Projection.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// Layers of one depth stay as they were added.
std::vector<CALayer*> fromBackToFront(const std::vector<Ref<CALayer>>& layers) {
    std::vector<std::pair<double, std::size_t>> order;
    order.reserve(layers.size());
    for (const auto& layer : layers)
        order.emplace_back(layer->zPosition(), order.size());
    std::sort(order.begin(), order.end());
    std::vector<CALayer*> result;
    result.reserve(layers.size());
    for (const auto& place : order)
        result.push_back(layers[place.second].get());
    return result;
}

} // namespace

CALayer::~CALayer() {
    const auto release = [](CALayer& layer) {
        layer.parent = nullptr;
        layer.setShown(false);
    };
    for (const auto& child : children)
        release(*child);
    if (masking) release(*masking);
}

void CALayer::setFrame(const CGRect& frame) {
    LayerValues placed;
    placed.anchorPoint = values.anchorPoint;
    placed.setFrame(frame);
    setBounds({values.bounds.origin, placed.bounds.size});
    setPosition(placed.position);
}

void CALayer::setBounds(const CGRect& bounds) {
    if (values.bounds == bounds) return;
    set(values.bounds, bounds);
    watchedBounds = bounds;
}

void CALayer::changed() {
    // Where a node is missing, everything above has been told before.
    for (CALayer* layer = this; layer && layer->latest; layer = layer->parent) {
        layer->latest = nullptr;
        if (layer->needsFrame) layer->needsFrame();
    }
}

void CALayer::attach(CALayer& layer, bool asMask) {
    layer.parent = this;
    layer.isMask = asMask;
    changed();
    layer.setShown(shown);
}

void CALayer::insertSublayer(const Ref<CALayer>& layer, std::size_t index) {
    const Ref<CALayer> held = layer;
    if (held->parent == this && !held->isMask) {
        const auto now = std::find(children.begin(), children.end(), held);
        if (std::size_t(now - children.begin()) < index) --index;
        children.erase(now);
    } else {
        held->removeFromSuperlayer();
    }
    children.insert(children.begin() + std::ptrdiff_t(std::min(index, children.size())), held);
    attach(*held, false);
}

void CALayer::insertSublayerBelow(const Ref<CALayer>& layer, const CALayer& sibling) {
    const auto place =
        std::find_if(children.begin(), children.end(), [&](const auto& each) { return each.get() == &sibling; });
    insertSublayer(layer, std::size_t(place - children.begin()));
}

void CALayer::insertSublayerAbove(const Ref<CALayer>& layer, const CALayer& sibling) {
    const auto place =
        std::find_if(children.begin(), children.end(), [&](const auto& each) { return each.get() == &sibling; });
    insertSublayer(layer, std::size_t(place - children.begin()) + 1);
}

void CALayer::removeFromSuperlayer() {
    CALayer* const from = std::exchange(parent, nullptr);
    if (!from) return;
    const Ref<CALayer> self(this);
    if (isMask) {
        from->masking = nullptr;
    } else {
        from->children.erase(std::find(from->children.begin(), from->children.end(), self));
    }
    isMask = false;
    from->changed();
    setShown(false);
}

void CALayer::setMask(const Ref<CALayer>& mask) {
    if (masking == mask) return;
    const Ref<CALayer> held = mask;
    if (masking) masking->removeFromSuperlayer();
    if (!held) return;
    held->removeFromSuperlayer();
    masking = held;
    attach(*held, true);
}

double CALayer::convertTime(double mediaTime) const {
    return values.localTime(parent ? parent->convertTime(mediaTime) : mediaTime);
}

void CALayer::add(const CAAnimation& animation, const QString& key) {
    removeAnimation(key);
    animations.push_back({key, animation.copy(), shown ? CATransaction::current() : nullptr});
    if (shown) start(animations.back());
    changed();
}

// An animation without a begin time starts when the layer is first seen with it.
void CALayer::start(Running& running) {
    if (running.animation->beginTime == 0) {
        const Ref<CAAnimation> begun = running.animation->copy();
        // A time of exactly 0 would look as if it had not begun.
        const double now = convertTime(Clock::current().mediaTime());
        begun->beginTime = now != 0 ? now : AVCoreAnimationBeginTimeAtZero;
        running.animation = begun;
    }
    watch(running);
}

void CALayer::watch(const Running& running) {
    // The clock's time at which the layer's own time will have come there. A standing layer never gets there.
    double time = running.animation->endTime();
    for (const CALayer* layer = this; layer; layer = layer->parent) {
        if (layer->values.speed <= 0) return;
        time = (time - layer->values.timeOffset) / layer->values.speed + layer->values.beginTime;
    }
    if (!std::isfinite(time)) return;
    Clock::current().schedule(time,
                              weakly(this, [watched = running.animation](CALayer& self) { self.endIfOver(*watched); }));
}

void CALayer::endIfOver(const CAAnimation& animation) {
    const auto running = std::find_if(animations.begin(), animations.end(),
                                      [&](const Running& each) { return each.animation.get() == &animation; });
    if (running == animations.end() || running->hasEnded) return;
    // The time of the layer may have been changed meanwhile. The tolerance is for the way there and back.
    if (convertTime(Clock::current().mediaTime()) < animation.endTime() - 1e-6) return watch(*running);
    stop(running, true);
}

void CALayer::stop(std::vector<Running>::iterator running, bool finished) {
    const Running ended = *running;
    if (!finished || ended.animation->isRemovedOnCompletion) {
        animations.erase(running);
        changed();
    } else {
        running->transaction = nullptr;
        running->hasEnded = true;
    }
    if (ended.animation->didStop) ended.animation->didStop(finished);
}

Ref<const CAAnimation> CALayer::animation(const QString& key) const {
    for (const auto& running : animations) {
        if (running.key == key) return running.animation;
    }
    return nullptr;
}

std::vector<QString> CALayer::animationKeys() const {
    std::vector<QString> keys;
    for (const auto& running : animations)
        keys.push_back(running.key);
    return keys;
}

void CALayer::removeAnimation(const QString& key) {
    const auto running =
        std::find_if(animations.begin(), animations.end(), [&](const Running& each) { return each.key == key; });
    if (running != animations.end()) stop(running, false);
}

void CALayer::removeAllAnimations() {
    for (const auto& key : animationKeys())
        removeAnimation(key);
}

std::optional<LayerValues> CALayer::presentation() const {
    if (!shown) return std::nullopt;
    const double now = Clock::current().mediaTime(), localTime = convertTime(now);
    LayerValues result = values;
    for (const auto& running : animations)
        running.animation->apply(localTime, result);
    return result;
}

CGPoint CALayer::convertPoint(CGPoint point, const CALayer& other) const {
    const auto toTop = [](const CALayer* layer) {
        QTransform transform;
        for (; layer; layer = layer->parent)
            transform *= projection(layer->values);
        return transform;
    };
    return mapped(point, toTop(this) * inverted(toTop(&other)));
}

Ref<CALayer> CALayer::hitTest(CGPoint point) {
    const LayerValues now = presentation().value_or(values);
    if (now.isHidden || now.opacity <= 0) return nullptr;
    const CGPoint inside = mapped(point, inverted(projection(now)));
    const bool isInside = now.bounds.contains(inside);
    if (now.masksToBounds && !isInside) return nullptr;
    const auto layers = fromBackToFront(children);
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        if (auto hit = (*layer)->hitTest(inside)) return hit;
    }
    return isInside ? Ref<CALayer>(this) : nullptr;
}

void CALayer::setNeedsDisplay() {
    needsDisplay = true;
    changed();
}

void CALayer::beginShowing(std::function<void()> needsNewFrame) {
    needsFrame = std::move(needsNewFrame);
    setShown(true);
}

void CALayer::endShowing() {
    needsFrame = nullptr;
    setShown(false);
}

void CALayer::setShown(bool isShown) {
    if (shown == isShown) return;
    shown = isShown;
    if (shown) {
        for (auto& running : animations)
            start(running);
        changed();
        didEnterShownTree();
    } else {
        didLeaveShownTree();
    }
    const auto below = children;
    for (const auto& child : below)
        child->setShown(isShown);
    if (masking) masking->setShown(isShown);
}

std::shared_ptr<const LayerNode> CALayer::node() {
    if (latest) return latest;
    if (std::exchange(needsDisplay, false)) display();
    auto node = std::make_shared<LayerNode>();
    node->values = values;
    node->sublayers.reserve(children.size());
    for (CALayer* layer : fromBackToFront(children))
        node->sublayers.push_back(layer->node());
    if (masking) node->mask = masking->node();
    for (const auto& running : animations)
        node->animations.push_back(running.animation);
    node->hasAnimations = !animations.empty() || (node->mask && node->mask->hasAnimations) ||
                          std::any_of(node->sublayers.begin(), node->sublayers.end(),
                                      [](const auto& sublayer) { return sublayer->hasAnimations; });
    return latest = std::move(node);
}
