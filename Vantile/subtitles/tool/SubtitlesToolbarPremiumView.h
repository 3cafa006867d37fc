#pragma once

#include "platform/declarative/View.h"

// Says that somebody is listening to the film.
struct SubtitlesToolbarPremiumView {
    QString title, subtitle;
    // The last words that were understood, or why there will be none.
    QString words = {};
    bool isFailure = false;
    Action close;

    View body() const;
};
