/*
 * Turns a LayerMove into a Core Animation object. Both spring() and ease() set what is special to
 * their curve, then add() fills in the rest and attaches it to the layer.
 */
#include "Vantile/onboarding/LayerMoves.h"

#include "platform/foundation/Clock.h"

namespace {

void add(CALayer& layer, CABasicAnimation& animation, const LayerMove& move, const QString& key) {
    animation.fromValue = move.from;
    animation.toValue = move.to;
    // Begin times count in the layer's own time, so the clock is converted before the delay is
    // added.
    animation.beginTime = layer.convertTime(Clock::current().mediaTime()) + move.delay;
    animation.duration = move.duration;
    animation.speed = move.speed;
    animation.fillMode = move.fillMode;
    // Together with the fill mode this holds the last value on screen. The layer's own property
    // never changes, so removing the animation brings the old look back.
    animation.isRemovedOnCompletion = false;
    layer.add(animation, key);
}

} // namespace

void spring(CALayer& layer, const LayerMove& move, const QString& key) {
    const auto animation = make<CASpringAnimation>(QString::fromLatin1(move.keyPath));
    animation->mass = 0.7;
    animation->stiffness = move.stiffness;
    animation->damping = 10;
    animation->initialVelocity = 4;
    add(layer, *animation, move, key);
}

void ease(CALayer& layer, const LayerMove& move, const QString& key) {
    const auto animation = make<CABasicAnimation>(QString::fromLatin1(move.keyPath));
    animation->timingFunction = CAMediaTimingFunction::easeInEaseOut();
    add(layer, *animation, move, key);
}
