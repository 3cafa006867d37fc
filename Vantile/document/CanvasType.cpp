/*
 * Turns the shapes of a page into numbers, and a measured ratio back into the usual shape that is
 * nearest to it.
 */
#include "Vantile/document/CanvasType.h"

#include <algorithm>
#include <cmath>

std::optional<double> fixedRatio(CanvasType type) {
    switch (type) {
    case CanvasType::original:
    case CanvasType::canvasCustom:
        return std::nullopt;
    case CanvasType::canvas9x16:
        return 9.0 / 16;
    case CanvasType::canvas1x1:
        return 1;
    case CanvasType::canvas4x5:
        return 0.8;
    case CanvasType::canvas16x9:
        return 16.0 / 9;
    case CanvasType::canvas3x4:
        return 0.75;
    case CanvasType::canvas4x3:
        return 4.0 / 3;
    case CanvasType::canvas2x3:
        return 2.0 / 3;
    case CanvasType::canvas3x2:
        return 1.5;
    case CanvasType::canvas2x1:
        return 2;
    case CanvasType::canvas1x2:
        return 0.5;
    case CanvasType::canvasFB:
        return 2.628;
    case CanvasType::canvasVK:
        return 3;
    }
    return std::nullopt;
}

double renderSide(CanvasType type) {
    if (type == CanvasType::canvasFB) return 820;
    return type == CanvasType::canvasVK ? 1590 : 1920;
}

CanvasType nearestCanvas(double ratio) {
    using enum CanvasType;
    // Logarithms let wide and tall weigh alike: 2 and 0.5 are equally far from 1. For 0.78, 4x5 is
    // about 0.025 away and 3x4 about 0.039, so 4x5 is chosen. The ratio must be above zero.
    const auto distance = [ratio](CanvasType type) { return std::abs(std::log(*fixedRatio(type) / ratio)); };
    // A shape may stand here if it has a fixed ratio, since distance takes the value out of the
    // optional unchecked.
    return std::ranges::min(std::array{canvas9x16, canvas16x9, canvas1x1, canvas4x5, canvas3x4, canvas4x3, canvas2x3,
                                       canvas3x2, canvas2x1, canvas1x2},
                            {}, distance);
}
