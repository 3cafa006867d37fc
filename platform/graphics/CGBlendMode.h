/*
 * Gives the blend modes fixed numbers and lists the stored ones, so that a caller can walk through
 * them without a table of its own.
 */
#pragma once

#include <array>
#include <cstddef>

// Projects store the first 28 numbers. The others exist for layers and filters only.
enum class CGBlendMode : int {
    normal = 0,
    multiply = 1,
    screen = 2,
    overlay = 3,
    darken = 4,
    lighten = 5,
    colorDodge = 6,
    colorBurn = 7,
    softLight = 8,
    hardLight = 9,
    difference = 10,
    exclusion = 11,
    hue = 12,
    saturation = 13,
    color = 14,
    luminosity = 15,
    clear = 16,
    copy = 17,
    sourceIn = 18,
    sourceOut = 19,
    sourceAtop = 20,
    destinationOver = 21,
    destinationIn = 22,
    destinationOut = 23,
    destinationAtop = 24,
    xor_ = 25,
    plusDarker = 26,
    plusLighter = 27,

    linearBurn = 100,
    linearDodge,
    linearLight,
    vividLight,
    pinLight,
    subtract,
    divide,
};

// Those that are stored.
constexpr auto allCases(CGBlendMode) {
    std::array<CGBlendMode, 28> all{};
    // The first 28 numbers run from 0 to 27 without a gap, so index 27 gives plusLighter, and
    // linearBurn at 100 stays out.
    for (std::size_t i = 0; i < all.size(); ++i)
        all[i] = static_cast<CGBlendMode>(i);
    return all;
}
