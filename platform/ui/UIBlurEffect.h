#pragma once

#include "platform/graphics/UIColor.h"

// Frosted glass. The numbers are those by which styles are stored and named.
struct UIBlurEffect {
    enum class Style {
        dark = 2,
        prominent = 5,
        systemUltraThinMaterialLight = 11,
        systemThickMaterialLight = 14,
        systemUltraThinMaterialDark = 16,
        systemThinMaterialDark = 17,
        systemMaterialDark = 18,
        systemThickMaterialDark = 19,
        systemChromeMaterialDark = 20,
    };

    Style style = Style::systemMaterialDark;

    // Sigma of the blur, in points, and what covers it.
    double radius() const;
    UIColor tint() const;

    bool operator==(const UIBlurEffect&) const = default;
};
