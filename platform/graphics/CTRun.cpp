#include "platform/graphics/CTRun.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextPainter.h"

void CTRun::drawGlyph(CGContext& context, std::size_t glyph, CGPoint at) const {
    const Glyph& one = glyphs[glyph];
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
    double pen = 0;
    for (std::size_t begin = 0, end = 0; begin < glyphs.size(); begin = end) {
        double width = 0;
        for (; end < glyphs.size() && glyphs[end].index == glyphs[begin].index; ++end)
            width += glyphs[end].width;
        // The letters reach up to those of the neighbour that comes next in the text.
        qsizetype letterEnd = range.end();
        if (isRightToLeft && begin > 0) letterEnd = glyphs[begin - 1].index;
        if (!isRightToLeft && end < glyphs.size()) letterEnd = glyphs[end].index;
        found.push_back({{glyphs[begin].index, letterEnd - glyphs[begin].index}, begin, end, pen, width});
        pen += width;
    }
    return found;
}

CTRun CTRun::slice(NSRange letters) const {
    CTRun part{font, attributes, letters, isRightToLeft, isAttachment, ascent, descent};
    double pen = 0, start = 0;
    for (const Glyph& glyph : glyphs) {
        if (letters.contains(glyph.index)) {
            if (part.glyphs.empty()) start = pen;
            part.glyphs.push_back(glyph);
            part.glyphs.back().x -= start;
            part.width += glyph.width;
        }
        pen += glyph.width;
    }
    return part;
}
