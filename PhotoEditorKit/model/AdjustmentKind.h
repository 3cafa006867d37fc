#pragma once

#include <array>

class QString;

// What can be adjusted in a photo, in the order of the tiles.
enum class AdjustmentKind {
    auto_,
    exposure,
    brilliance,
    highlights,
    shadows,
    contrast,
    brightness,
    blackPoint,
    saturation,
    vibrance,
    warmth,
    tint,
    sharpness,
    definition,
    noiseReduction,
    vignette,
};

constexpr auto rawTexts(AdjustmentKind) {
    return std::array{"auto",       "exposure",   "brilliance",     "highlights", "shadows", "contrast",
                      "brightness", "blackPoint", "saturation",     "vibrance",   "warmth",  "tint",
                      "sharpness",  "definition", "noiseReduction", "vignette"};
}

QString title(AdjustmentKind kind);
// The name of a symbol.
QString icon(AdjustmentKind kind);

// In percent; 0 is neutral.
struct AdjustmentRange {
    double lowest;
    double highest;

    bool operator==(const AdjustmentRange&) const = default;
};
AdjustmentRange range(AdjustmentKind kind);
