#pragma once

#include "platform/declarative/View.h"

// The label of one tab.
struct TabBarCell {
    const char* imageName;
    QString title;
    bool isActive;

    View body() const;
    bool operator==(const TabBarCell&) const = default;
};

// The label of a tile that begins something new.
struct CreateNewCell {
    View image;
    const char* title;

    View body() const;
};
