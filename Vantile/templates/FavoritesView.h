#pragma once

#include "platform/declarative/View.h"

// The person's favourite templates.
struct FavoritesView {
    View body() const;
};
