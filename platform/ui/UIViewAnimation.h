#pragma once

#include "platform/layers/CAMediaTimingFunction.h"

#include <optional>

// How the changes of an animation block run: along a curve, or on a spring that comes to rest at the end.
struct UIViewAnimation {
    double duration = 0;
    double delay = 0;
    CAMediaTimingFunction curve = CAMediaTimingFunction::easeInEaseOut();
    // 1 does not swing, 0 never stops.
    std::optional<double> springDamping;
    // In parts of the way a second.
    double springVelocity = 0;
};
