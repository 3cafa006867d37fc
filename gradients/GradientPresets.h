#pragma once

#include "gradients/GradientType.h"
#include "platform/graphics/Geometry.h"

#include <cstdint>
#include <vector>

// How colours run over a layer, in parts of its bounds.
struct GradientDirection {
    CGPoint startPoint;
    CGPoint endPoint;

    // 0 runs to the left, 90 down.
    static GradientDirection degree(double angle);
};

// Colours that follow each other along a line.
struct GradientPreset {
    GradientType type;
    const char* displayName;
    GradientDirection direction = {};
    // 0xRRGGBB
    std::vector<std::uint32_t> colors = {};
    // One for each colour. They may repeat, start above 0 and pass 1.
    std::vector<double> locations = {0, 1};
};

const GradientPreset& gradientPreset(GradientType type);
