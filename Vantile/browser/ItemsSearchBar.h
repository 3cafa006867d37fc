#pragma once

#include "platform/declarative/Binding.h"
#include "platform/declarative/View.h"

// A round button that opens into a field for what is sought, and closes again.
struct ItemsSearchBar {
    Binding<QString> searchText;
    Binding<bool> isSearching;
    Binding<bool> isFocused;
    // After each change of the text.
    Action action = {};

    View body() const;
};
