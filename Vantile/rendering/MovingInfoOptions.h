#pragma once

// What fingers are doing with an element; the bits add up.
namespace MovingInfoOptions {
constexpr unsigned move = 1, scale = 2, rotate = 4;
}
