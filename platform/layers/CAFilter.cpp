#include "platform/layers/CAFilter.h"

#include <cmath>

namespace {

// How bright the eye finds each of the three colours.
constexpr double red = 0.2126, green = 0.7152, blue = 0.0722;

} // namespace

CAFilter CAFilter::colorInvert() {
    return colorMatrix({{{-1, 0, 0, 0, 1}, {0, -1, 0, 0, 1}, {0, 0, -1, 0, 1}, {0, 0, 0, 1, 0}}});
}

CAFilter CAFilter::colorHueRotate(double angle) {
    const double c = std::cos(angle), s = std::sin(angle);
    return colorMatrix(
        {{{red + c * (1 - red) - s * red, green - c * green - s * green, blue - c * blue + s * (1 - blue)},
          {red - c * red + s * 0.143, green + c * (1 - green) + s * 0.14, blue - c * blue - s * 0.283},
          {red - c * red - s * (1 - red), green - c * green + s * green, blue + c * (1 - blue) + s * blue},
          {0, 0, 0, 1, 0}}});
}

CAFilter CAFilter::colorSaturate(double amount) {
    const double r = red * (1 - amount), g = green * (1 - amount), b = blue * (1 - amount);
    return colorMatrix({{{r + amount, g, b}, {r, g + amount, b}, {r, g, b + amount}, {0, 0, 0, 1, 0}}});
}

CAFilter CAFilter::colorOpacity(double amount) {
    return colorMatrix({{{1, 0, 0, 0, 0}, {0, 1, 0, 0, 0}, {0, 0, 1, 0, 0}, {0, 0, 0, amount, 0}}});
}
