#pragma once

#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/TemplatesList.h"
#include "platform/declarative/View.h"
#include "platform/graphics/Geometry.h"

// A screen full of templates, each of which leads to itself, among the others. While there are none, it says why.
struct TemplatesGrid {
    Ref<TemplatesList> list;
    int columns = 3;
    double spacing = 10;
    UIEdgeInsets insets{12, 12, 12, 12};
    // So many of the last cards ask for more when they come into sight.
    std::ptrdiff_t ahead = 1;
    // Where the list is empty.
    EmptyStateView nothing = {};

    View body() const;
};
