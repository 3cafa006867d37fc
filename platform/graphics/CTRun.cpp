/*
 * Works on the glyphs of one run: groups them by the letters they stand for, or copies some of
 * them into a run of their own. Everything rests on the glyphs standing from left to right, so
 * that their indices rise, or fall in a run from right to left.
 */
#include "platform/graphics/CTRun.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextPainter.h"

void CTRun::drawGlyph(CGContext& context, std::size_t glyph, CGPoint at) const {
    const Glyph& one = glyphs[glyph];
    // An empty range keeps font and attributes but brings no glyphs.
    CTRun alone = slice({});
    alone.width = one.width;
    alone.glyphs = {one};
    alone.glyphs[0].x = 0;
    context.paint(TextPainter::bounds(alone, at), [&](QPainter& painter) {
        TextPainter(painter, [&](const UIColor& color) { return context.brush(color); }).drawLetters(alone, at);
    });
}

std::vector<CTRun::Cluster> CTRun::clusters() const {
    std::vector<Cluster> found;
    found.reserve(glyphs.size());
    for (std::size_t begin = 0, end = 0; begin < glyphs.size(); begin = end) {
        double width = 0;
        for (; end < glyphs.size() && glyphs[end].index == glyphs[begin].index; ++end)
            width += glyphs[end].width;
        // The letters reach up to those of the neighbour that comes next in the text.
        qsizetype letterEnd = range.end();
        // With indices 5, 3, 3, 0 and a range that ends at 7, the clusters get the letters 5 to 7,
        // 3 to 5 and 0 to 3.
        if (isRightToLeft && begin > 0) letterEnd = glyphs[begin - 1].index;
        if (!isRightToLeft && end < glyphs.size()) letterEnd = glyphs[end].index;
        found.push_back({{glyphs[begin].index, letterEnd - glyphs[begin].index}, begin, end, glyphs[begin].x, width});
    }
    return found;
}

CTRun CTRun::slice(NSRange letters) const {
    CTRun part{font, attributes, letters, isRightToLeft, isAttachment, ascent, descent};
    const auto begin = std::ranges::partition_point(glyphs, [&](const Glyph& glyph) {
        return isRightToLeft ? glyph.index >= letters.end() : glyph.index < letters.location;
    });
    const auto end =
        std::partition_point(begin, glyphs.end(), [&](const Glyph& glyph) { return letters.contains(glyph.index); });
    // No glyph begins within these letters, as when they lie inside a ligature; the part then has
    // width 0.
    if (begin == end) return part;
    part.glyphs.assign(begin, end);
    const double start = begin->x;
    for (Glyph& glyph : part.glyphs)
        glyph.x -= start;
    part.width = part.glyphs.back().x + part.glyphs.back().width;
    return part;
}
