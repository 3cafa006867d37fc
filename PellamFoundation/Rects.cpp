#include "PellamFoundation/Rects.h"

namespace {

CGRect centeredInBox(const CGRect& box, double width, double height) {
    return {(box.width() - width) / 2, (box.height() - height) / 2, width, height};
}

bool isRatio(double ratio) {
    return std::isfinite(ratio) && ratio > 0;
}

} // namespace

CGRect aspectFitRect(const CGRect& box, double ratio) {
    if (!isRatio(ratio)) return centeredInBox(box, 0, 0);
    return centeredInBox(box, std::min(ratio * box.height(), box.width()), std::min(box.width() / ratio, box.height()));
}

CGRect fittedInto(const CGRect& box, double ratio) {
    return aspectFitRect(box, ratio).offsetBy(box.minX(), box.minY());
}

CGRect aspectFillRect(const CGRect& box, double ratio) {
    if (!isRatio(ratio)) return centeredInBox(box, 0, 0);
    return centeredInBox(box, std::max(ratio * box.height(), box.width()), std::max(box.width() / ratio, box.height()));
}

CGRect centered(const CGRect& rect, CGPoint at) {
    return {at.x - rect.width() / 2, at.y - rect.height() / 2, rect.width(), rect.height()};
}

void setCenter(CGRect& rect, CGPoint center) {
    rect = centered(rect, center);
}

CGRect scaled(const CGRect& rect, double x, double y) {
    return {rect.origin.x * x, rect.origin.y * y, rect.size.width * x, rect.size.height * y};
}

CGRect roundedInward(const CGRect& rect) {
    const auto finite = [](double value) { return std::isfinite(value) ? value : 0; };
    return {std::ceil(finite(rect.origin.x)), std::ceil(finite(rect.origin.y)), std::trunc(finite(rect.size.width)),
            std::trunc(finite(rect.size.height))};
}

double distance(const CGRect& rect, CGPoint to) {
    return distance(to,
                    CGPoint{std::clamp(to.x, rect.minX(), rect.maxX()), std::clamp(to.y, rect.minY(), rect.maxY())});
}

double scaleX(const CGAffineTransform& transform) {
    return std::hypot(transform.a, transform.c);
}

CGRect projectedBoundingRect(const CATransform3D& t, const CGRect& rect) {
    CGRect box = CGRect::null();
    for (const double x : {rect.minX(), rect.maxX()}) {
        for (const double y : {rect.minY(), rect.maxY()}) {
            const double w = x * t.m14 + y * t.m24 + t.m44;
            if (w == 0) continue;
            const CGPoint corner{(x * t.m11 + y * t.m21 + t.m41) / w, (x * t.m12 + y * t.m22 + t.m42) / w};
            box = box.union_({corner, {}});
        }
    }
    return box;
}
