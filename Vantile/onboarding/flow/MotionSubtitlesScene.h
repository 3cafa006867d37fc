#pragma once

#include "platform/declarative/View.h"

// Words that are written while they are spoken.
struct MotionSubtitlesScene {
    int idx;
    int total;
    Action onNext;

    struct State : ObservableObject {
        // The word that is being spoken; -1 before the first.
        Published<int> active = -1;
        Published<bool> zoomIn = false;
        Task<> speak();
    };
    View body(const Ref<State>& s) const;
};

// A caption in one line or two. The words up to the active one have been spoken.
struct FlowWords {
    QStringList words;
    int active;
    double size;

    View body() const;
    bool operator==(const FlowWords&) const = default;
};
