#pragma once

#include "platform/declarative/View.h"

// Photos that find their places, in one layout after the other.
struct MotionCollageScene {
    int idx;
    int total;
    Action onNext;

    struct State : ObservableObject {
        Published<int> layout = 0;
        Published<bool> shown = false;
        Task<> play();
    };
    View body(const Ref<State>& s) const;
};
