#pragma once

#include "platform/declarative/View.h"

// Something long that rises slowly and begins anew without a seam, until the person takes hold of it.
struct DriftingWall {
    View block;
    // Between the end of the block and its next beginning.
    double gap;
    double pointsPerSecond;

    struct State : ObservableObject {
        Published<double> scrollY = 0.0;
        // None until the block has been laid out.
        Published<double> blockHeight = 0.0;
        std::optional<double> dragStart;
        bool userTookOver = false;

        Task<> drift(double pointsPerSecond);
    };
    View body(const Ref<State>& s) const;
};
