/*
 * Computes affine transforms that carry one rectangle onto another, and scales a picture's alpha.
 * Fit and fill first choose a centred target and then pass it to the stretch, so scale and offset
 * are worked out in one place. The source rectangle needs two sides that are not zero, since they
 * are divisors.
 */
#include "composition/Fitting.h"

#include "PellamFoundation/Rects.h"
#include "platform/filters/ColorFilters.h"

CGAffineTransform stretchTransform(const CGRect& from, const CGRect& to) {
    const double x = to.width() / from.width(), y = to.height() / from.height();
    return {x, 0, 0, y, to.minX() - from.minX() * x, to.minY() - from.minY() * y};
}

CGAffineTransform aspectFitTransform(const CGRect& from, const CGRect& to) {
    const double x = to.width() / from.width(), y = to.height() / from.height();
    // The side that would overshoot is shrunk and rounded: 1920×1080 into 100×100 gives 100×56,
    // not 56.25, so the two axes may differ slightly in scale.
    CGSize fitted = to.size;
    if (y < x) fitted.width = std::round(from.width() * y);
    if (x < y) fitted.height = std::round(from.height() * x);
    return stretchTransform(from, centered({{}, fitted}, center(to)));
}

CGAffineTransform aspectFillTransform(const CGRect& from, const CGRect& to) {
    const double scale = std::max(to.width() / from.width(), to.height() / from.height());
    return stretchTransform(from, centered({{}, from.size * scale}, center(to)));
}

CGAffineTransform around(const CGRect& rect, const CGAffineTransform& transform) {
    return CGAffineTransform::translation(-rect.midX(), -rect.midY())
        .concatenating(transform)
        .concatenating(CGAffineTransform::translation(rect.midX(), rect.midY()));
}

Ref<CIImage> applyingAlpha(const Ref<CIImage>& image, double alpha) {
    // Full alpha returns the same image and spares a filter.
    return alpha == 1 ? image : filters::colorMatrix(image, {.alpha = {0, 0, 0, float(alpha)}});
}
