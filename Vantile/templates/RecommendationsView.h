#pragma once

#include "platform/declarative/View.h"

// What the backend chose for this person.
struct RecommendationsView {
    View body() const;
};
