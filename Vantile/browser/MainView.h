#pragma once

#include "Vantile/browser/ItemsSearchBar.h"
#include "Vantile/browser/MainViewDelegate.h"
#include "platform/declarative/View.h"

// The tiles under "Create", from left to right.
enum class CreateNewEntry {
    newProject,
    projects,
    templates,
    captions,
    collage,
    cleanUp,
    removeBackground,
    addFont,
    ar
};

// The screen on which the program begins: what a person can make, and the catalogue.
struct MainView {
    Weak<MainViewDelegate> delegate;
    // Only entries whose screen exists in this build.
    std::vector<CreateNewEntry> entries;
    Ref<ItemsSearch> search = make<ItemsSearch>();

    View body() const;
};
