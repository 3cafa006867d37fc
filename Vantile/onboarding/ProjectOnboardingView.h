#pragma once

#include "platform/declarative/View.h"
#include "platform/foundation/Published.h"

#include <functional>

// Seven pages about what a project can do: a picture, four short films, and cards that spread. There is no way back.
struct ProjectOnboardingView {
    // Continue was pressed on the last page.
    std::function<void()> onboardingDidFinish;

    View body() const;
};

// A dot for each page. That of the present one is bright.
struct PageControl {
    int count;
    int pageIndex;

    View body() const;
    bool operator==(const PageControl&) const = default;
};
