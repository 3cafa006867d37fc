#pragma once

#include "platform/declarative/View.h"

// The light behind a screen: clouds of colour that drift slowly. It stands still while nobody sees it.
struct AnimatedCloudView {
    // Sigma, in points.
    double blur = 60;

    View body() const;
    bool operator==(const AnimatedCloudView&) const = default;
};
