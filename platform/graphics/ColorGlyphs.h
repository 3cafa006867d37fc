#pragma once

#include <cstdint>
#include <memory>

class FontFace;
class QPainter;

// The pictures of the emoji font that the program ships: trees of filled outlines, sharp at every size and angle. Knows
// the kinds of fillings and groups that this font uses.
class ColorGlyphs {
public:
    // The face outlives its pictures.
    static std::unique_ptr<const ColorGlyphs> of(const FontFace& face);
    ~ColorGlyphs();

    // In ems, y downwards, the baseline at 0.
    void draw(QPainter& painter, std::uint32_t glyph) const;

private:
    struct Tables;
    class Drawing;

    explicit ColorGlyphs(std::unique_ptr<const Tables> tables);

    const std::unique_ptr<const Tables> tables;
};
