#pragma once

#include <array>
#include <optional>

// The shapes that a page can have.
enum class CanvasType {
    original,
    canvas9x16,
    canvas1x1,
    canvas4x5,
    canvas16x9,
    canvas3x4,
    canvas4x3,
    canvas2x3,
    canvas3x2,
    canvas2x1,
    canvas1x2,
    canvasFB,
    canvasVK,
    canvasCustom,
};
constexpr auto rawTexts(CanvasType) {
    return std::array{"original",  "canvas9x16", "canvas1x1", "canvas4x5", "canvas16x9", "canvas3x4", "canvas4x3",
                      "canvas2x3", "canvas3x2",  "canvas2x1", "canvas1x2", "canvasFB",   "canvasVK",  "canvasCustom"};
}

// Width / height. None for the two whose shape the page itself knows.
std::optional<double> fixedRatio(CanvasType type);
// The usual shape that comes nearest.
CanvasType nearestCanvas(double ratio);
// The longer side of the finished picture, in pixels.
double renderSide(CanvasType type);
