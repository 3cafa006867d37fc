#pragma once

#include "platform/layers/CALayer.h"

// A movement of a layer that stays where it ends.
struct LayerMove {
    const char* keyPath;
    AnimationValue from, to;
    // Seconds from now.
    double delay = 0;
    double duration = 0.99321;
    double stiffness = 200;
    double speed = 1;
    // Also shows its first value until it begins.
    CAMediaTimingFillMode fillMode = CAMediaTimingFillMode::forwards;
};

// On a spring, or along an even curve. Under an equal key the later one takes the place of the one before.
void spring(CALayer& layer, const LayerMove& move, const QString& key);
void ease(CALayer& layer, const LayerMove& move, const QString& key);
