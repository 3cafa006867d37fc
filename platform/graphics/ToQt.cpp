/*
 * Translates paths, colours and strokes into fresh Qt values. Paths are rebuilt element by
 * element, plain colours are clamped, and pattern colours become brushes with a texture. Strokes
 * need the most care, because Qt measures dashes in line widths rather than in points.
 */
#include "platform/graphics/ToQt.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <QPen>

QPainterPath toQt(const CGPath& path, FillRule rule) {
    QPainterPath result;
    result.setFillRule(rule == FillRule::evenOdd ? Qt::OddEvenFill : Qt::WindingFill);
    for (const auto& [kind, points] : path.elements()) {
        switch (kind) {
        case CGPath::Element::move:
            result.moveTo(toQt(points[0]));
            break;
        case CGPath::Element::line:
            // Qt would drop a line of no length, which round caps show as a dot.
            result.lineTo(toQt(points[0]) == result.currentPosition() ? toQt(points[0] + CGPoint{0.001, 0})
                                                                      : toQt(points[0]));
            break;
        case CGPath::Element::quadCurve:
            result.quadTo(toQt(points[0]), toQt(points[1]));
            break;
        case CGPath::Element::curve:
            result.cubicTo(toQt(points[0]), toQt(points[1]), toQt(points[2]));
            break;
        case CGPath::Element::close:
            result.closeSubpath();
            break;
        }
    }
    return result;
}

QColor toQt(const UIColor& color) {
    // Components may lie outside of 0 to 1, which QColor's plain RGB does not take: 1.2 becomes 1.
    const auto part = [](double value) { return static_cast<float>(std::clamp(value, 0.0, 1.0)); };
    return QColor::fromRgbF(part(color.red()), part(color.green()), part(color.blue()), part(color.alpha()));
}

QBrush brush(const UIColor& color) {
    if (!color.isPattern()) return toQt(color);
    const auto tile = color.patternImage();
    // A pattern without a picture paints nothing.
    if (!tile || !tile->cgImage()) return Qt::NoBrush;
    QBrush tiles(upright(tile)->cgImage()->pixels());
    // Texture pixels would count as points: at a scale of 2, a tile of 40 pixels has to cover 20.
    tiles.setTransform(QTransform::fromScale(1 / tile->scale(), 1 / tile->scale()));
    return tiles;
}

QPen toQt(const StrokeStyle& style, const QBrush& brush) {
    // Both tables are indexed by the enum's value, so their order must follow that of the enums.
    constexpr Qt::PenCapStyle caps[] = {Qt::FlatCap, Qt::RoundCap, Qt::SquareCap};
    constexpr Qt::PenJoinStyle joins[] = {Qt::SvgMiterJoin, Qt::RoundJoin, Qt::BevelJoin};
    QPen pen(brush, style.lineWidth, Qt::SolidLine, caps[static_cast<int>(style.cap)],
             joins[static_cast<int>(style.join)]);
    pen.setMiterLimit(style.miterLimit);
    // The division by the line width below needs a width above 0.
    if (style.dash.empty() || style.lineWidth <= 0) return pen;

    // Qt counts dashes in line widths and wants pairs of them.
    QList<qreal> pattern;
    // An odd list is gone through twice, so that dashes and gaps change roles the second time: {1,
    // 2, 3} becomes 1, 2, 3, 1, 2, 3. At a line width of 2, a dash of 3 is then stored as 1.5.
    const std::size_t count = style.dash.size() % 2 == 0 ? style.dash.size() : 2 * style.dash.size();
    for (std::size_t i = 0; i < count; ++i)
        pattern.append(style.dash[i % style.dash.size()] / style.lineWidth);
    pen.setDashPattern(pattern);
    pen.setDashOffset(style.dashPhase / style.lineWidth);
    return pen;
}
