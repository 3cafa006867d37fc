#pragma once

#include "Vantile/backend/V2Project.h"
#include "gradients/GradientType.h"
#include "tools/resources/components/TextElement.h"

#include <optional>
#include <vector>

// One text of a look.
struct Line {
    const char* english;
    const char* russian;
    const char* font; // its id in the catalogue
    std::uint32_t color = 0xFFFFFF;
    // Of the letters, in widths of the page, as all measures here.
    double width = 0.6;
    // To the line above. Below 0 this one covers as large a part of that.
    double gap = 0.035;
    // To the right of the middle.
    double aside = 0;
    double letterSpacing = 0;
    // In degrees.
    double turn = 0;
    std::optional<GradientType> gradient = {};
    Effects effects = {};
};

struct Look {
    const char* id;
    std::vector<Line> lines;
};

struct Looks {
    V2ProjectType type;
    std::vector<Look> shipped;
    // For the backend of this computer.
    std::vector<Look> served;
};

const std::vector<Looks>& allLooks();
