#pragma once

#include "PathText/TangentGenerator.h"
#include "platform/graphics/CTRun.h"

class NSAttributedString;
class QPainter;

// A glyph or a letter that is a picture. On its line, x runs along the path and y down.
struct GlyphBoxes {
    // Which one of the run.
    std::size_t glyph = 0;
    CGRect bounds;
    // From the lower edge up to the baseline.
    double baseline = 0;
    // How far a picture is lifted.
    double indent = 0;
};

// The places on the path for the middle of each box, up to where there are none. The boxes go from left to right, also
// from one call to the next.
std::vector<PathTangent> tangents(const std::vector<GlyphBoxes>& boxes, TangentGenerator& path);
// The upright box around a letter that stands on the path, lifted by `shift`.
CGRect glyphFrame(const GlyphBoxes& box, const PathTangent& tangent, double shift);

// Where a letter stands, or goes as a picture: its box before it is turned about its middle.
struct PathBoxLocation {
    CGRect frame;
    // Of a picture that of the cell, until somebody knows better.
    double trueWidth = 0;
    // In radians. Letters that are read from right to left stand on their heads: their start is where they begin.
    double angle = 0;
    QString letter;
};

// Letters of one look along a path.
struct GlyphRun {
    GlyphRun(const CTRun& run, const NSAttributedString& text);

    CTRun run;
    QString string;
    // From left to right.
    std::vector<GlyphBoxes> boxes;
    // In place of the baseline offset of the letters.
    std::optional<double> customBaseline;

    // Found by `place`.
    std::vector<PathTangent> tangents;
    CGRect typographicBounds = CGRect::null();

    void place(TangentGenerator& path);
    // Several glyphs may make one letter.
    std::vector<PathBoxLocation> letters() const;

    // Holds all that is painted.
    CGRect inkBounds() const;
    // Patterns stay upright and go on from letter to letter.
    void paint(QPainter& painter, CGPoint patternOrigin) const;

private:
    double shift() const;
};
