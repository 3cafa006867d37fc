#pragma once

#include "platform/graphics/CGBlendMode.h"

#include <cstddef>
#include <cstdint>

// Puts a row of premultiplied 0xAARRGGBB pixels over another: the one place where the blend formulas stand. Where the
// source is clear, the modes up to luminosity and those from linearBurn on leave what lies beneath as it was.
void blend(CGBlendMode mode, std::uint32_t* backdrop, const std::uint32_t* source, std::size_t count,
           float opacity = 1);

// The same formulas for numbers in 0…1 that are not bytes yet, each channel in a row of its own.
struct ChannelRows {
    float *red, *green, *blue, *alpha;
};
void blend(CGBlendMode mode, const ChannelRows& backdrop, const ChannelRows& source, std::size_t count);
