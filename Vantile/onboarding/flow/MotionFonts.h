#pragma once

#include "platform/graphics/UIFont.h"

#include <array>

// The faces that the scenes go through.
namespace MotionFonts {

struct Face {
    const char* postScript;
    // Written by hand: drawn larger, since its letters are small.
    bool script = false;
};

inline constexpr std::array showcase{Face{"Comfortaa-Light"},
                                     Face{"GeologicaRoman-Black"},
                                     Face{"Manrope-Light"},
                                     Face{"Atziluth-Script", true},
                                     Face{"Unbounded-Regular"},
                                     Face{"MADETheArtistScript1-Regular", true},
                                     Face{"MendiWealthCyrillic-Script", true},
                                     Face{"ProjectorBeamCyrillic-Script", true},
                                     Face{"VirtuosMusic-Script", true},
                                     Face{"Autograph-Script", true},
                                     Face{"MiralaceCyrillic-Script", true},
                                     Face{"CurlyMuseCyrillic-Script", true},
                                     Face{"BellaYoungCyrillic-Script", true},
                                     Face{"MolliWrites-Script", true},
                                     Face{"Sweet-Mavka-Script", true},
                                     Face{"Magnolia-Script", true}};

// Heavy letters of the system in place of a face that is missing.
UIFont font(const Face& face, double size);
// Blanks need no letters, but alone they are no text.
bool hasGlyphs(const Face& face, const QString& text);

} // namespace MotionFonts
