#pragma once

#include "Vantile/backend/TemplateSection.h"
#include "platform/declarative/View.h"

// Walls of templates. Each place begins with a picture of the program's own, over which that of the catalogue comes.

struct TemplatePreviewCard {
    int index;
    // The catalogue's templates, repeated as often as it takes.
    std::vector<TemplateProject> projects;

    View body() const;
};

struct TemplatesScreen {
    enum class Mode {
        // A list that the person scrolls.
        grid,
        // A wall that rises by itself, without end.
        marquee,
    };
    Action onNext;
    Mode mode = Mode::grid;

    struct State : ObservableObject {
        // A moment after the page has come.
        Published<bool> showServer = false;
        Task<> wait();
    };
    View body(const Ref<State>& s) const;
};
