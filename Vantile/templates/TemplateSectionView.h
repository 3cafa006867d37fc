#pragma once

#include "Vantile/backend/TemplateSection.h"
#include "platform/declarative/View.h"

const std::vector<TemplateProject>& previewProjects(const TemplateSection& section);

// The first templates of a tag or gallery, side by side under its title.
struct TemplateSectionView {
    TemplateSection section;
    Action onSeeAll;

    View body() const;
};
