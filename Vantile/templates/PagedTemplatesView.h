#pragma once

#include "Vantile/templates/TemplatesList.h"
#include "platform/declarative/View.h"
#include "platform/graphics/Geometry.h"

// A screen of templates from one source, which is asked when the screen appears, and anew when it is pulled down.
struct PagedTemplatesView {
    TemplatePages::Source source;
    int columns = 3;
    double spacing = 10;
    UIEdgeInsets insets{12, 12, 12, 12};

    View body() const;
};
