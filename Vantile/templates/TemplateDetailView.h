#pragma once

#include "Vantile/backend/TemplateProject.h"
#include "platform/declarative/View.h"

// A template in large, between those that it was shown with, or those that are like it. What the buttons do is about
// the one in the middle.
struct TemplateDetailView {
    TemplateProject project;
    std::vector<TemplateProject> feedProjects = {};

    View body() const;
};
