#include "PathText/GlyphRun.h"

#include "platform/graphics/NSAttributedString.h"
#include "platform/graphics/TextPainter.h"
#include "platform/graphics/ToQt.h"

#include <QBrush>
#include <QPainter>

namespace {

// One glyph with the look of the run, at the start of its line.
CTRun alone(const CTRun& run, std::size_t glyph) {
    CTRun one = run.slice({});
    one.width = run.glyphs[glyph].width;
    one.glyphs = {run.glyphs[glyph]};
    one.glyphs[0].x = 0;
    return one;
}

} // namespace

std::vector<PathTangent> tangents(const std::vector<GlyphBoxes>& boxes, TangentGenerator& path) {
    std::vector<PathTangent> found;
    found.reserve(boxes.size());
    for (const GlyphBoxes& box : boxes) {
        const auto tangent = path.tangent(box.bounds.midX());
        if (!tangent) break;
        found.push_back(*tangent);
    }
    return found;
}

CGRect glyphFrame(const GlyphBoxes& box, const PathTangent& tangent, double shift) {
    const CGRect& bounds = box.bounds;
    const CGRect standing = bounds.offsetBy(-bounds.midX(), -(shift + bounds.maxY() - box.baseline));
    return applying(standing, CGAffineTransform::rotation(tangent.angle)).offsetBy(tangent.point.x, tangent.point.y);
}

GlyphRun::GlyphRun(const CTRun& run, const NSAttributedString& text)
    : run(run)
    , string(text.substring(run.range).string()) {
    for (std::size_t i = 0; i < run.glyphs.size(); ++i) {
        const CTRun::Glyph& glyph = run.glyphs[i];
        boxes.push_back({.glyph = i,
                         .bounds = {run.x + glyph.x, -run.ascent, glyph.width, run.ascent + run.descent},
                         .baseline = run.descent});
    }
    std::ranges::sort(boxes, {}, [](const GlyphBoxes& box) { return std::pair(box.bounds.midX(), box.glyph); });
}

double GlyphRun::shift() const {
    return customBaseline.value_or(run.attributes->baselineOffset.value_or(0));
}

void GlyphRun::place(TangentGenerator& path) {
    tangents = ::tangents(boxes, path);
    typographicBounds = CGRect::null();
    for (std::size_t i = 0; i < tangents.size(); ++i)
        typographicBounds = typographicBounds.union_(glyphFrame(boxes[i], tangents[i], shift()));
}

CGRect GlyphRun::inkBounds() const {
    CGRect ink = CGRect::null();
    for (std::size_t i = 0; i < tangents.size(); ++i) {
        const auto& [t, point, angle] = tangents[i];
        const CGPoint start{-boxes[i].bounds.width() / 2, -shift()};
        const CGRect letter = TextPainter::bounds(alone(run, boxes[i].glyph), start);
        ink = ink.union_(applying(letter, CGAffineTransform::rotation(angle)).offsetBy(point.x, point.y));
    }
    return ink;
}

void GlyphRun::paint(QPainter& painter, CGPoint patternOrigin) const {
    const QTransform upright = painter.transform();
    TextPainter letters(painter, [&](const UIColor& color) {
        QBrush brush = ::brush(color);
        if (color.isPattern()) {
            const QTransform place = QTransform::fromTranslate(patternOrigin.x, patternOrigin.y) * upright;
            brush.setTransform(brush.transform() * place * painter.transform().inverted());
        }
        return brush;
    });
    for (std::size_t i = 0; i < tangents.size(); ++i) {
        const auto& [t, point, angle] = tangents[i];
        painter.setTransform(toQt(CGAffineTransform::translation(point.x, point.y).rotatedBy(angle)) * upright);
        letters.drawLetters(alone(run, boxes[i].glyph), {-boxes[i].bounds.width() / 2, -shift()});
    }
    painter.setTransform(upright);
}
