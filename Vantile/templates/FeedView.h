#pragma once

#include "platform/declarative/View.h"

// Templates without end.
struct FeedView {
    View body() const;
};
