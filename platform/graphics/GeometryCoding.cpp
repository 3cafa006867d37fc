/*
 * Gives a Coder the numbers of points, sizes, rectangles and transforms: tuples for the small
 * values, where the order of the arguments alone tells the numbers apart, and named entries for
 * the 4x4 matrix.
 */
#include "platform/foundation/Coder.h"
#include "platform/graphics/Geometry.h"

void code(Coder& c, CGPoint& point) {
    c.tuple(point.x, point.y);
}

void code(Coder& c, CGSize& size) {
    c.tuple(size.width, size.height);
}

// Hands over two whole values, origin before size, not four loose numbers.
void code(Coder& c, CGRect& rect) {
    c.tuple(rect.origin, rect.size);
}

void code(Coder& c, CGAffineTransform& t) {
    c.tuple(t.a, t.b, t.c, t.d, t.tx, t.ty);
}

void fields(Coder& c, CATransform3D& t) {
    c.required("m11", t.m11);
    c.required("m12", t.m12);
    c.required("m13", t.m13);
    c.required("m14", t.m14);
    c.required("m21", t.m21);
    c.required("m22", t.m22);
    c.required("m23", t.m23);
    c.required("m24", t.m24);
    c.required("m31", t.m31);
    c.required("m32", t.m32);
    c.required("m33", t.m33);
    c.required("m34", t.m34);
    c.required("m41", t.m41);
    c.required("m42", t.m42);
    c.required("m43", t.m43);
    c.required("m44", t.m44);
}
