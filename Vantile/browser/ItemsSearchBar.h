#pragma once

#include "platform/declarative/View.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

// What is sought on a screen.
struct ItemsSearch final : ObservableObject {
    Published<QString> text;
    Published<bool> isOpen = false;
    Published<bool> isFocused = false;

    // Everything is seen again.
    void close();
};

// A round button that opens into a field for what is sought, and closes again.
struct ItemsSearchBar {
    Ref<ItemsSearch> search;
    // After each change of the text.
    Action action = {};

    View body() const;
};
