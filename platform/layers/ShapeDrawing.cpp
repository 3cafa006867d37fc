/*
 * Paints vector content for layers: a path with fill and stroke, or a picture that tiles. The
 * digests are made from values that the painting uses, not from the address of an object, so equal
 * drawings made at different times can be recognised as equal. A partly drawn stroke is cut out of
 * the flattened path first and then stroked like a whole one.
 */
#include "platform/layers/ShapeDrawing.h"

#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIImage.h"

#include <QPainter>

#include <algorithm>

namespace {

// The first part of all lines together, as polygons fine enough for any size on a screen.
QPainterPath beginning(const QPainterPath& path, double part) {
    constexpr double fineness = 16;
    // Flattened at 16 times the size, so that the corners of the polygons stay invisible; the
    // division in the loop brings the points back to the units of the path.
    const QList<QPolygonF> lines = path.toSubpathPolygons(QTransform::fromScale(fineness, fineness));
    double rest = 0;
    const auto eachSegment = [&](const auto& visit) {
        for (const QPolygonF& line : lines) {
            for (qsizetype i = 1; i < line.size(); ++i) {
                if (!visit(line[i - 1] / fineness, line[i] / fineness)) return;
            }
        }
    };
    // The first pass measures the whole length, the second spends the wanted part of it. Of two
    // lines with lengths 30 and 10, half is 20: the first is cut at 20/30 and the second is not
    // reached.
    eachSegment([&](QPointF from, QPointF to) {
        rest += std::hypot(to.x() - from.x(), to.y() - from.y());
        return true;
    });
    rest *= part;
    QPainterPath result;
    eachSegment([&](QPointF from, QPointF to) {
        const double length = std::hypot(to.x() - from.x(), to.y() - from.y());
        // A new subpath starts only at a gap. Moving to each point would break the line into
        // pieces without joins.
        if (result.isEmpty() || result.currentPosition() != from) result.moveTo(from);
        // A segment without length takes the first branch, so nothing is divided by zero.
        result.lineTo(length <= rest ? to : from + (to - from) * (rest / length));
        rest -= length;
        return rest > 0;
    });
    return result;
}

} // namespace

ShapeDrawing::ShapeDrawing(const ShapeValues& shape)
    : shape(shape) {}

CGRect ShapeDrawing::bounds() const {
    // Generous on purpose of the miter, whose tip can stand out far beyond the line: a width of 4
    // with a limit of 10 adds 40 on each side.
    const double reach =
        shape.strokeColor == UIColor()
            ? 0
            : shape.stroke.lineWidth * (shape.stroke.join == LineJoin::miter ? shape.stroke.miterLimit : 1);
    return shape.path->controlPointBox().insetBy(-reach, -reach);
}

void ShapeDrawing::paint(QPainter& painter) const {
    const QPainterPath path = toQt(*shape.path, shape.fillRule);
    if (shape.fillColor.alpha() > 0) painter.fillPath(path, toQt(shape.fillColor));
    if (shape.strokeColor.alpha() <= 0 || shape.stroke.lineWidth <= 0 || shape.strokeEnd <= 0) return;
    // A full stroke keeps the original path, with its curves and closed corners.
    painter.strokePath(shape.strokeEnd < 1 ? beginning(path, shape.strokeEnd) : path,
                       toQt(shape.stroke, toQt(shape.strokeColor)));
}

Digest ShapeDrawing::digest() const {
    Digest digest;
    for (const CGPath::Element& element : shape.path->elements()) {
        digest.add(int(element.kind));
        for (int i = 0; i < element.pointCount(); ++i) {
            digest.add(element.points[std::size_t(i)].x);
            digest.add(element.points[std::size_t(i)].y);
        }
    }
    for (const UIColor& color : {shape.fillColor, shape.strokeColor}) {
        for (const double value : {color.red(), color.green(), color.blue(), color.alpha()})
            digest.add(value);
    }
    const StrokeStyle& stroke = shape.stroke;
    for (const double value : {shape.strokeEnd, stroke.lineWidth, stroke.miterLimit, stroke.dashPhase})
        digest.add(value);
    for (const double length : stroke.dash)
        digest.add(length);
    for (const int choice : {int(shape.fillRule), int(stroke.cap), int(stroke.join)})
        digest.add(choice);
    return digest;
}

PatternDrawing::PatternDrawing(const UIColor& color, const CGRect& bounds)
    : color(color)
    , area(bounds) {}

void PatternDrawing::paint(QPainter& painter) const {
    QBrush tiles = brush(color);
    // Qt applies the left transform first: the tile gets its own scale, then moves to the corner
    // of the bounds.
    tiles.setTransform(tiles.transform() * QTransform::fromTranslate(area.minX(), area.minY()));
    // A negative inset by the full size gives three times the width and height: bounds of 100 x 50
    // at the origin are painted from -100, -50 on, as 300 x 150.
    painter.fillRect(toQt(area.insetBy(-area.width(), -area.height())), tiles);
}

Digest PatternDrawing::digest() const {
    Digest digest;
    if (const auto tile = color.patternImage(); tile && tile->cgImage()) {
        // Orientation and scale count besides the image, as the same pixels tile differently with
        // them.
        digest.add(tile->cgImage()->key());
        digest.add(int(tile->orientation()));
        digest.add(tile->scale());
    }
    digest.add(area.minX());
    digest.add(area.minY());
    return digest;
}
