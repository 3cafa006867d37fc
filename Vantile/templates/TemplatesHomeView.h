#pragma once

#include "platform/declarative/View.h"

// The entrance to the catalogue: its sections, and what is found by words or formats.
struct TemplatesHomeView {
    // The text of the search field, which belongs to the bar around the screen.
    Binding<QString> searchText;

    View body() const;
};
