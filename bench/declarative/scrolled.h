#pragma once

#include "platform/declarative/View.h"

struct Scrolled {
    double opening, longestFrame, frame; // milliseconds
};
// Opens a long list, goes through its first screens, and then back again.
Scrolled scrolled(const View& list, int frames = 80);
