#pragma once

#include <cstdint>
#include <memory>

class FontFace;
class QPainter;

// The pictures of an emoji font: trees of filled outlines, painted sharp at every size and angle. Knows the kinds of
// fillings and groups that the shipped font uses, and leaves out others.
class ColorGlyphs {
public:
    // Nothing for a face without such pictures. The face outlives its pictures.
    static std::unique_ptr<const ColorGlyphs> of(const FontFace& face);
    ~ColorGlyphs();

    bool contains(std::uint32_t glyph) const;
    // In ems, y downwards, the baseline at 0.
    void draw(QPainter& painter, std::uint32_t glyph) const;

private:
    struct Tables;
    class Drawing;

    explicit ColorGlyphs(std::unique_ptr<const Tables> tables);

    const std::unique_ptr<const Tables> tables;
};
