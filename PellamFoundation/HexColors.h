#pragma once

#include "platform/graphics/UIColor.h"

// 0xRRGGBB
UIColor rgb(std::uint32_t number);
// 0xRRGGBBAA
UIColor rgba(std::uint32_t number);

// Whether it is dark enough for white letters.
bool isDark(const UIColor& color);
