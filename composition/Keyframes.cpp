/*
 * Blends two keyframe values and applies the result to a picture. The tween is the share of the
 * way from one to the other: scale 1 to 2 at 0.25 gives 1.25.
 */
#include "composition/Keyframes.h"

#include "composition/Fitting.h"
#include "platform/filters/CIImage.h"

#include <cmath>

Ref<CIImage> TransformKeyframeValue::applyEffect(const Ref<CIImage>& image, const TransformKeyframeValue& from,
                                                 const TransformKeyframeValue& to, double tween) {
    const double scale = std::lerp(from.scale, to.scale, tween);
    const CGPoint way = from.translation + (to.translation - from.translation) * tween;
    // Order matters: scaling and turning come before the move, so the translation is neither
    // scaled nor rotated. The middle is that of the incoming picture's extent.
    return image->transformed(around(
        image->extent(), CGAffineTransform::scale(scale, scale)
                             .concatenating(CGAffineTransform::rotation(std::lerp(from.rotation, to.rotation, tween)))
                             .concatenating(CGAffineTransform::translation(way.x, way.y))));
}

Ref<CIImage> OpacityKeyframeValue::applyEffect(const Ref<CIImage>& image, const OpacityKeyframeValue& from,
                                               const OpacityKeyframeValue& to, double tween) {
    return applyingAlpha(image, std::lerp(from.opacity, to.opacity, tween));
}
