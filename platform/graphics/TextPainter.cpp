#include "platform/graphics/TextPainter.h"

#include "platform/graphics/Blur.h"
#include "platform/graphics/ColorGlyphs.h"
#include "platform/graphics/Coverage.h"
#include "platform/graphics/FontFace.h"
#include "platform/graphics/ToQt.h"

#include <QPainter>

namespace {

// How far the letters of an italic font lean over, where the font has none of its own.
constexpr double slant = 0.2;

const UIColor& color(const TextAttributes& look) {
    static const UIColor black = UIColor::black();
    return look.foregroundColor ? *look.foregroundColor : black;
}

// From the ems of the font to the points of the run.
CGAffineTransform placing(const UIFont& font) {
    const double size = font.pointSize();
    return {
        .a = font.isExpanded() ? size * UIFont::expansion : size, .c = font.isItalic() ? -slant * size : 0, .d = size};
}

CGPoint place(const CTRun& run, const CTRun::Glyph& glyph, CGPoint at) {
    return at + CGPoint{run.x + glyph.x, glyph.y};
}

QPainterPath outline(const CTRun& run, CGPoint at) {
    QPainterPath path;
    path.setFillRule(Qt::WindingFill);
    CGAffineTransform t = placing(run.font);
    for (const CTRun::Glyph& glyph : run.glyphs) {
        const CGPoint origin = place(run, glyph, at);
        t.tx = origin.x;
        t.ty = origin.y;
        for (const CGPath::Element& element : run.font.face().outline(glyph.id).path.elements()) {
            const auto point = [&](int i) { return toQt(applying(element.points[std::size_t(i)], t)); };
            switch (element.kind) {
            case CGPath::Element::move:
                path.moveTo(point(0));
                break;
            case CGPath::Element::line:
                path.lineTo(point(0));
                break;
            case CGPath::Element::quadCurve:
                path.quadTo(point(0), point(1));
                break;
            case CGPath::Element::curve:
                path.cubicTo(point(0), point(1), point(2));
                break;
            case CGPath::Element::close:
                path.closeSubpath();
            }
        }
    }
    return path;
}

} // namespace

CGRect TextPainter::bounds(const CTRun& run, CGPoint at) {
    const TextAttributes& look = *run.attributes;
    CGRect ink = {at.x + run.x, at.y - run.ascent, run.width, run.ascent + run.descent};
    const CGAffineTransform t = placing(run.font);
    for (const CTRun::Glyph& glyph : run.glyphs) {
        const CGPoint origin = place(run, glyph, at);
        const CGRect& box = run.font.face().outline(glyph.id).box;
        if (!box.isNull()) ink = ink.union_(applying(box, t).offsetBy(origin.x, origin.y));
    }
    const double stroke = std::abs(look.strokeWidth.value_or(0));
    ink = ink.insetBy(-stroke, -stroke);
    if (!look.shadow) return ink;
    const double reach = blurReach(look.shadow->blurRadius / 2);
    return ink.union_(ink.offsetBy(look.shadow->offset.width, look.shadow->offset.height).insetBy(-reach, -reach));
}

void TextPainter::drawBackground(const CTRun& run, CGPoint at) {
    if (const auto& background = run.attributes->backgroundColor) {
        painter.fillRect(QRectF(at.x + run.x, at.y - run.ascent, run.width, run.ascent + run.descent),
                         brushes(*background));
    }
}

void TextPainter::drawLetters(const CTRun& run, CGPoint at) {
    if (const auto& shadow = run.attributes->shadow) drawShadow(run, at, *shadow);
    drawGlyphs(run, at);
}

// Offset and softness belong to the text: they grow and turn with it.
void TextPainter::drawShadow(const CTRun& run, CGPoint at, const NSShadow& shadow) {
    const QTransform toPixels = painter.transform();
    const double sigma = shadow.blurRadius / 2 * std::sqrt(std::abs(toPixels.determinant()));
    const QPointF offset =
        toPixels.map(QPointF(shadow.offset.width, shadow.offset.height)) - toPixels.map(QPointF(0, 0));
    const int reach = blurReach(sigma);
    const auto grown = [&](const QRect& area) { return area.adjusted(-reach, -reach, reach, reach); };

    // Letters beyond the edge may throw their shadow inside.
    const QRect letters = toPixels.mapRect(toQt(bounds(run, at))).toAlignedRect() &
                          grown(painter.viewport().translated((-offset).toPoint()));
    const QRect area = grown(letters.translated(offset.toPoint())) & painter.viewport();
    if (letters.isEmpty() || area.isEmpty()) return;
    Bitmap shapes(letters);
    QPainter inside(&shapes.image);
    inside.setRenderHints(painter.renderHints());
    inside.setTransform(toPixels * QTransform::fromTranslate(-letters.x(), -letters.y()));
    TextPainter(inside, brushes).drawGlyphs(run, at);
    inside.end();

    Bitmap soft = Blur{.sigmaX = sigma, .sigmaY = sigma, .offset = offset, .alphaOnly = true}.of(shapes, area);
    QPainter dyeing(&soft.image);
    dyeing.setCompositionMode(QPainter::CompositionMode_SourceIn);
    dyeing.fillRect(soft.image.rect(), toQt(shadow.color));
    dyeing.end();
    painter.save();
    painter.resetTransform();
    painter.drawImage(area.topLeft(), soft.image);
    painter.restore();
}

void TextPainter::drawGlyphs(const CTRun& run, CGPoint at) {
    const TextAttributes& look = *run.attributes;
    if (const ColorGlyphs* pictures = run.font.face().colors()) {
        painter.save();
        painter.setOpacity(painter.opacity() * (color(look).isPattern() ? 1 : color(look).alpha()));
        const QTransform before = painter.transform();
        for (const CTRun::Glyph& glyph : run.glyphs) {
            const CGPoint origin = place(run, glyph, at);
            painter.setTransform(
                toQt(CGAffineTransform{run.font.pointSize(), 0, 0, run.font.pointSize(), origin.x, origin.y}) * before);
            pictures->draw(painter, glyph.id);
        }
        painter.restore();
        return;
    }

    const double width = look.strokeWidth.value_or(0);
    if (width <= 0) fill(run, at, brushes(color(look)));
    if (width != 0) {
        const QBrush brush = brushes(look.strokeColor.value_or(color(look)));
        painter.strokePath(outline(run, at), QPen(brush, std::abs(width), Qt::SolidLine, Qt::FlatCap, Qt::RoundJoin));
    }
}

void TextPainter::fill(const CTRun& run, CGPoint at, const QBrush& brush) {
    const QTransform toPixels = painter.transform();
    // Other modes change what lies beside the letters, too.
    if (painter.compositionMode() != QPainter::CompositionMode_SourceOver || !toPixels.isAffine()) {
        painter.fillPath(outline(run, at), brush);
        return;
    }
    QRectF visible = toPixels.mapRect(toQt(bounds(run, at))) & QRectF(painter.viewport());
    if (painter.hasClipping()) visible &= toPixels.mapRect(painter.clipBoundingRect());
    const QRect area = visible.toAlignedRect();
    if (area.isEmpty()) return;

    Coverage coverage(area);
    const CGAffineTransform shape = placing(run.font);
    for (const CTRun::Glyph& glyph : run.glyphs) {
        const CGPoint origin = place(run, glyph, at);
        CGAffineTransform t = shape;
        t.tx = origin.x;
        t.ty = origin.y;
        coverage.add(run.font.face().outline(glyph.id).path, t.concatenating(fromQt(toPixels)));
    }
    painter.save();
    painter.resetTransform();
    if (brush.style() == Qt::SolidPattern) {
        painter.drawImage(area.topLeft(), coverage.filled(qPremultiply(brush.color().rgba())));
    } else {
        QImage filling(area.size(), QImage::Format_ARGB32_Premultiplied);
        filling.fill(Qt::transparent);
        QPainter inside(&filling);
        inside.setRenderHints(painter.renderHints());
        inside.setTransform(toPixels * QTransform::fromTranslate(-area.x(), -area.y()));
        inside.fillRect(toQt(bounds(run, at)), brush);
        inside.resetTransform();
        inside.setCompositionMode(QPainter::CompositionMode_DestinationIn);
        inside.drawImage(0, 0, coverage.filled(0xFF000000));
        inside.end();
        painter.drawImage(area.topLeft(), filling);
    }
    painter.restore();
}

void TextPainter::drawLines(const CTRun& run, CGPoint at) {
    const TextAttributes& look = *run.attributes;
    const double size = run.font.pointSize();
    const auto draw = [&](std::optional<NSUnderlineStyle> style, FontFace::Line line, const UIColor& color) {
        if (style.value_or(NSUnderlineStyle::none) == NSUnderlineStyle::none) return;
        const double thickness = line.thickness * size * (style == NSUnderlineStyle::thick ? 2 : 1);
        const QRectF first(at.x + run.x, at.y + line.top * size, run.width, thickness);
        painter.fillRect(first, brushes(color));
        if (style == NSUnderlineStyle::double_) painter.fillRect(first.translated(0, 2 * thickness), brushes(color));
    };
    draw(look.underlineStyle, run.font.face().underline(), color(look));
    draw(look.strikethroughStyle, run.font.face().strikethrough(), look.strikethroughColor.value_or(color(look)));
}
