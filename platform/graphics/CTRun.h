#pragma once

#include "platform/foundation/NSRange.h"
#include "platform/graphics/TextAttributes.h"

#include <cstdint>
#include <memory>
#include <vector>

class CGContext;

// Glyphs of one font and one look, side by side on a line.
struct CTRun {
    struct Glyph {
        std::uint32_t id;
        // A line may end before it without shaping the letters anew.
        bool isSafeToBreak;
        // Where the letters begin that it stands for. Several glyphs may make one letter, one glyph several letters.
        qsizetype index;
        // From the start of the run, and how far it moves the next one. The kern is part of the width.
        double x;
        double width;
        // From there on the baseline to where it is painted; y grows downwards.
        CGPoint offset;
    };
    // The glyphs that belong together, and the letters that they stand for.
    struct Cluster {
        NSRange letters;
        std::size_t begin;
        std::size_t end;
        double x;
        double width;
    };

    // The one really used, which need not be that of the attributes.
    UIFont font;
    std::shared_ptr<const TextAttributes> attributes;
    NSRange range;
    bool isRightToLeft = false;
    // One glyph, which stands for the attachment of the attributes.
    bool isAttachment = false;
    double ascent = 0;
    double descent = 0;
    // From the start of the line.
    double x = 0;
    double width = 0;
    // From left to right.
    std::vector<Glyph> glyphs = {};

    // One glyph with the look of the run, its place on the baseline at `at`. Only the baseline offset is left out.
    void drawGlyph(CGContext& context, std::size_t glyph, CGPoint at) const;

    std::vector<Cluster> clusters() const;
    // The glyphs of these letters alone, at x = 0.
    CTRun slice(NSRange letters) const;
};
