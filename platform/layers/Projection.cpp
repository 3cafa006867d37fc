#include "platform/layers/Projection.h"

#include "platform/layers/LayerValues.h"

#include <cmath>
#include <limits>

QTransform projection(const LayerValues& values) {
    const CGRect& bounds = values.bounds;
    const CATransform3D& t = values.transform;
    const QTransform flattened(t.m11, t.m12, t.m14, t.m21, t.m22, t.m24, t.m41, t.m42, t.m44);
    return QTransform::fromTranslate(-bounds.minX() - bounds.width() * values.anchorPoint.x,
                                     -bounds.minY() - bounds.height() * values.anchorPoint.y) *
           flattened * QTransform::fromTranslate(values.position.x, values.position.y);
}

QTransform inverted(const QTransform& transform) {
    bool isInvertible = false;
    const QTransform inverse = transform.inverted(&isInvertible);
    return isInvertible ? inverse : QTransform(0, 0, 0, 0, 0, 0, 0, 0, 0);
}

CGPoint mapped(CGPoint point, const QTransform& t) {
    const double w = point.x * t.m13() + point.y * t.m23() + t.m33();
    if (!(w > 0)) return {std::nan(""), std::nan("")};
    return {(point.x * t.m11() + point.y * t.m21() + t.m31()) / w,
            (point.x * t.m12() + point.y * t.m22() + t.m32()) / w};
}
