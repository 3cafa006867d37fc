#pragma once

#include "platform/declarative/View.h"

// What lies under a picture that has holes.
View CheckerboardView();

// A photo from which the person removes the ground: it is one of two prepared pictures. Texts are given by their keys.
struct BgRemoveScreen {
    int idx;
    int total;
    const char* title;
    const char* sub;
    const char* tryTitle;
    Action onNext;
    const char* kicker = nullptr;
    const char* titleAccent = nullptr;
    const char* foot = nullptr;

    struct State : ObservableObject {
        Published<bool> done = false, scanning = false, scanAtBottom = false;
        Task<> removeGround(bool isStill);
    };
    View body(const Ref<State>& s) const;
};

// Says whether the ground is gone.
View groundPill(bool isGone);
