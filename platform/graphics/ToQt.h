/*
 * Converts geometry, paths, colours and strokes for Qt, and geometry back again. The inline
 * functions copy number by number, because both sides use the same axes and units; what needs more
 * work is only declared here.
 */
#pragma once

#include "platform/graphics/CGBitmapInfo.h"
#include "platform/graphics/CGPath.h"
#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"

#include <QColor>
#include <QImage>
#include <QPainterPath>
#include <QRectF>
#include <QTransform>

class QBrush;
class QPen;

// For the files that paint with Qt.
inline QPointF toQt(CGPoint point) {
    return {point.x, point.y};
}
inline QRectF toQt(const CGRect& rect) {
    return {rect.minX(), rect.minY(), rect.width(), rect.height()};
}
inline QTransform toQt(const CGAffineTransform& t) {
    // Both sides compute x as a * x + c * y + tx, so the six numbers keep their order and nothing
    // is transposed.
    return {t.a, t.b, t.c, t.d, t.tx, t.ty};
}
QPainterPath toQt(const CGPath& path, FillRule rule = FillRule::nonZero);
QColor toQt(const UIColor& color);
// Patterns tile from (0, 0) of the painter.
QBrush brush(const UIColor& color);
// Invalid where Qt has no such layout.
QImage::Format formatOf(CGBitmapInfo info);
QPen toQt(const StrokeStyle& style, const QBrush& brush);

inline CGPoint fromQt(QPointF point) {
    return {point.x(), point.y()};
}
inline CGRect fromQt(const QRectF& rect) {
    return {rect.x(), rect.y(), rect.width(), rect.height()};
}
inline CGAffineTransform fromQt(const QTransform& t) {
    // Takes the affine part only; a perspective in the QTransform would be lost.
    return {t.m11(), t.m12(), t.m21(), t.m22(), t.dx(), t.dy()};
}
