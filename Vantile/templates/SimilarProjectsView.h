#pragma once

#include "Vantile/backend/TemplateProject.h"
#include "platform/declarative/View.h"

// The templates that are like one of them.
struct SimilarProjectsView {
    TemplateProject sourceProject;

    View body() const;
};
