#pragma once

#include "platform/layers/CAMediaTimingFunction.h"

#include <optional>

// How the changes of an animation block run: along a curve, or on a spring that comes to rest at the end.
struct UIViewAnimation {
    double duration = 0;
    double delay = 0;
    CAMediaTimingFunction curve = CAMediaTimingFunction::easeInEaseOut();
    // 1 does not swing, 0 never stops, and what is above 1 creeps.
    std::optional<double> springDamping;
    // In parts of the way a second.
    double springVelocity = 0;
    // 0 stands for once.
    double repeatCount = 0;
    // Each run is followed by one backwards.
    bool autoreverses = false;

    // A spring that would swing once in `response` seconds, until it rests.
    static UIViewAnimation spring(double response, double damping);
};
