/*
 * Sets the glyphs of one run along a path. The constructor makes a box for each glyph and sorts
 * the boxes by their middles, `place` finds a tangent for each middle, and the other methods turn
 * the glyphs about these points. `tangents[i]` belongs to `boxes[i]`; the list is shorter if the
 * path ends early, and the glyphs beyond it are left out. So `place` must come first, and again
 * when the path changes.
 */
#include "PathText/GlyphRun.h"

#include "PellamFoundation/Rects.h"
#include "platform/foundation/Text.h"
#include "platform/graphics/NSAttributedString.h"
#include "platform/graphics/TextPainter.h"
#include "platform/graphics/ToQt.h"

#include <QBrush>
#include <QPainter>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// One glyph with the look of the run, at the start of its line.
CTRun alone(const CTRun& run, std::size_t glyph) {
    CTRun one = run.slice({});
    one.width = run.glyphs[glyph].width;
    one.glyphs = {run.glyphs[glyph]};
    // The caller gives the place, so the offset within the run must not be added again.
    one.glyphs[0].x = 0;
    return one;
}

} // namespace

std::vector<PathTangent> tangents(const std::vector<GlyphBoxes>& boxes, TangentGenerator& path) {
    std::vector<PathTangent> found;
    found.reserve(boxes.size());
    for (const GlyphBoxes& box : boxes) {
        const auto tangent = path.tangent(box.bounds.midX());
        // The boxes are sorted by their middles, so those after the first one beyond the path are
        // left out too.
        if (!tangent) break;
        found.push_back(*tangent);
    }
    return found;
}

CGRect glyphFrame(const GlyphBoxes& box, const PathTangent& tangent, double shift) {
    const CGRect& bounds = box.bounds;
    // Puts the middle at x 0 and the baseline at y 0, raised by the shift, so that the turn goes
    // about the point on the path. With ascent 10, descent 4 and shift 3 the box reaches from -13
    // to 1.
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
    // The index settles ties, because this sort does not keep the order of equal middles.
    std::ranges::sort(boxes, {}, [](const GlyphBoxes& box) { return std::pair(box.bounds.midX(), box.glyph); });
}

double GlyphRun::shift() const {
    // A custom baseline wins even if it is 0. Positive values raise the glyphs.
    return customBaseline.value_or(run.attributes->baselineOffset.value_or(0));
}

void GlyphRun::place(TangentGenerator& path) {
    tangents = ::tangents(boxes, path);
    // A null rectangle adds nothing to a union, while an empty one at the origin would pull the
    // bounds there.
    typographicBounds = CGRect::null();
    for (std::size_t i = 0; i < tangents.size(); ++i)
        typographicBounds = typographicBounds.union_(glyphFrame(boxes[i], tangents[i], shift()));
}

std::vector<PathBoxLocation> GlyphRun::letters() const {
    std::vector<PathBoxLocation> found;
    std::vector<CTRun::Cluster> clusters = run.clusters();
    if (run.isRightToLeft) std::ranges::reverse(clusters);
    for (const CTRun::Cluster& cluster : clusters) {
        // Marks stand above or below the glyph that takes the room.
        const auto widest = std::ranges::max_element(boxes, {}, [&](const GlyphBoxes& box) {
            // -1 is below any width, so even a glyph without width wins over those outside of the
            // cluster.
            return box.glyph >= cluster.begin && box.glyph < cluster.end ? box.bounds.width() : -1;
        });
        const auto place = std::size_t(widest - boxes.begin());
        // The widest glyph lies beyond the path, so its whole cluster is left out. Without any
        // boxes this also stops before `widest` is read.
        if (place >= tangents.size()) continue;
        const auto& [t, point, angle] = tangents[place];
        // From the path to the middle of the box: ascent 10 and descent 4 without a shift give 7 -
        // 4 = 3 points up.
        const double rise = shift() + widest->bounds.height() / 2 - widest->baseline;
        const CGPoint middle = point + CGPoint{rise * std::sin(angle), -rise * std::cos(angle)};
        // One glyph may stand for several letters, too.
        const QStringList parts =
            characters(string.mid(cluster.letters.location - run.range.location, cluster.letters.length));
        const double width = cluster.width / double(parts.size());
        // Right-to-left letters follow each other against the path, hence the half turn.
        const double reading = run.isRightToLeft ? angle + std::numbers::pi : angle;
        for (qsizetype i = 0; i < parts.size(); ++i) {
            // Spreads the letters evenly about the middle: three of width 6 lie at -6, 0 and 6,
            // two at -3 and 3.
            const double way = (double(i) - double(parts.size() - 1) / 2) * width;
            const CGRect box(0, 0, width, widest->bounds.height());
            found.push_back({centered(box, middle + CGPoint{way * std::cos(reading), way * std::sin(reading)}), width,
                             reading, parts[i]});
        }
    }
    return found;
}

CGRect GlyphRun::inkBounds() const {
    CGRect ink = CGRect::null();
    for (std::size_t i = 0; i < tangents.size(); ++i) {
        const auto& [t, point, angle] = tangents[i];
        // The same start as in `paint`, so that the bounds fit what is drawn.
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
            // Takes the turn of the glyph out of the brush again, so that one pattern runs through
            // all letters instead of turning with each.
            brush.setTransform(brush.transform() * place * painter.transform().inverted());
        }
        return brush;
    });
    for (std::size_t i = 0; i < tangents.size(); ++i) {
        const auto& [t, point, angle] = tangents[i];
        // The left factor applies first: the glyph is turned and moved to its point, then the
        // transform of the caller follows. Starting from `upright` each time keeps the turns from
        // piling up.
        painter.setTransform(toQt(CGAffineTransform::translation(point.x, point.y).rotatedBy(angle)) * upright);
        letters.drawLetters(alone(run, boxes[i].glyph), {-boxes[i].bounds.width() / 2, -shift()});
    }
    painter.setTransform(upright);
}
