#pragma once

#include <array>

// A step that changes the flattened pixels of a layer, or for glass the pixels that lie behind it. Colours are
// gamma-coded. Every step is a blur or a matrix.
struct CAFilter {
    // Rows for red, green, blue and alpha out of the same four and 1.
    using ColorMatrix = std::array<std::array<double, 5>, 4>;

    // In points of the layer.
    double blurRadius = 0;
    ColorMatrix matrix{{{1, 0, 0, 0, 0}, {0, 1, 0, 0, 0}, {0, 0, 1, 0, 0}, {0, 0, 0, 1, 0}}};

    static CAFilter gaussianBlur(double radius) { return {.blurRadius = radius}; }
    static CAFilter colorMatrix(const ColorMatrix& matrix) { return {.matrix = matrix}; }
    static CAFilter colorInvert();
    // In radians.
    static CAFilter colorHueRotate(double angle);
    // 0 is grey, 1 the colour as it is.
    static CAFilter colorSaturate(double amount);
    static CAFilter colorOpacity(double amount);
    // 1 is grey.
    static CAFilter colorMonochrome(double amount) { return colorSaturate(1 - amount); }

    bool operator==(const CAFilter&) const = default;
};
