#pragma once

#include "platform/declarative/View.h"

class UIImage;

// A pile of photos flies apart, and of each group one comes back. In the other way they are sorted one by one: some
// into the bin, the others to the foot of the screen.
struct ClusteredExplosionView {
    std::vector<std::vector<Ref<UIImage>>> imageClusters;
    bool useAlternateAnimation = false;
    // Seconds before anything moves.
    double baseDelay = 0;

    View body() const;
};
