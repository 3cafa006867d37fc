#pragma once

#include <QString>

struct Gradient;

// For those who cannot see it: "dark blue", or where a gradient begins and ends.
QString colorName(const Gradient& color);
