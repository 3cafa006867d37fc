#pragma once

#include "platform/graphics/UIImage.h"

// Designs measure a symbol by the square on which it is drawn, fonts by their letters.
constexpr double symbolBoxPerPoint = 1.4;

constexpr UIImageSymbolConfiguration symbolBox(double side,
                                               UIImageSymbolWeight weight = UIImageSymbolWeight::unspecified) {
    return {side / symbolBoxPerPoint, weight};
}
