#pragma once

#include "Vantile/templates/TemplatesViewModel.h"
#include "platform/declarative/View.h"

// All templates of one section of the home.
struct CategoryGridView {
    TemplateSection section;
    Ref<TemplatesViewModel> viewModel; // gets what is loaded, too

    View body() const;
};
