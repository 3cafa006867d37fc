#pragma once

#include "platform/declarative/View.h"

// What surrounds the scenes that play by themselves: how far one has come, and at the foot what the scene is about.
struct MotionCopy {
    // The texts are those below this key: ".title", ".title.accent", ".title.tail" and ".sub".
    const char* texts;
    const char* cta;
    Action onNext;

    View body() const;
};

// A card of 272 × 484 points.
View MotionCanvas(const View& content);

// The stage stands between dots and words.
View MotionScaffold(int idx, int total, const MotionCopy& copy, const View& stage);
// The stage fills the screen. Without an index there are no dots.
View MotionFullBleedScaffold(std::optional<int> idx, int total, const MotionCopy& copy, const View& stage,
                             const View& topTrailing = {});
