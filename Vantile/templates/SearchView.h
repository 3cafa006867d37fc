#pragma once

#include "platform/declarative/View.h"

// Finds templates by words, formats, collections, tags and colours.
struct SearchView {
    View body() const;
};
