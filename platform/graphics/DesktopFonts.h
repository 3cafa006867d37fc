#pragma once

#include <string_view>

class FontFace;

// The first of the desktop's fonts, in the order of its own settings, that has all these letters. Nothing when none
// has.
const FontFace* desktopFace(std::u32string_view letters);
