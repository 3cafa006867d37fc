/*
 * Fits a picture into its frame, then crops, turns, fades and filters it, in that order. Drawing
 * and the scale asked of a source share the same fitting rule, so they can't drift apart. The
 * added effects run last, each on the result of the one before.
 */
#include "composition/VideoConfiguration.h"

#include "composition/Fitting.h"
#include "platform/filters/CIImage.h"

Ref<VideoConfiguration> VideoConfiguration::copy() const {
    const auto copy = make<VideoConfiguration>();
    copy->contentMode = contentMode;
    copy->frame = frame;
    copy->transform = transform;
    copy->opacity = opacity;
    return copy;
}

CGAffineTransform VideoConfiguration::fitting(const CGRect& picture, CGSize renderSize) const {
    const CGRect target = frame.value_or(CGRect({}, renderSize));
    switch (contentMode) {
    case BaseContentMode::aspectFit:
        return aspectFitTransform(picture, target);
    case BaseContentMode::custom:
        return stretchTransform({{}, picture.size}, target);
    default:
        return aspectFillTransform(picture, target);
    }
}

Ref<CIImage> VideoConfiguration::applyEffect(const Ref<CIImage>& image, const VideoConfigurationEffectInfo& info) {
    const CGSize size = info.renderSize;
    Ref<CIImage> picture = image->transformed(fitting(image->extent(), size));
    // Filling may overhang the target: 1920x1080 in 540x540 becomes 960x540 and loses 210 on
    // either side. Cropping comes before the turn, so the cut edges turn with the picture.
    if (contentMode == BaseContentMode::aspectFit || contentMode == BaseContentMode::aspectFill)
        picture = picture->cropped(frame.value_or(CGRect({}, size)));
    if (transform) {
        CGAffineTransform turn = *transform;
        if (videoViewSize != CGSize()) {
            // The shift was measured in a view of another size: 10 in a view 320 wide become 30 in
            // a film 960 wide. The other parts of the transform don't depend on size.
            turn.tx *= size.width / videoViewSize.width;
            turn.ty *= size.height / videoViewSize.height;
        }
        picture = picture->transformed(around(picture->extent(), turn));
    }
    picture = applyingAlpha(picture, opacity);
    for (const Ref<VideoConfigurationProtocol>& effect : configurations)
        picture = effect->applyEffect(picture, info);
    return picture;
}

double VideoConfiguration::scale(CGSize picture, CGSize renderSize) const {
    CGAffineTransform t = fitting({{}, picture}, renderSize);
    if (transform) t = t.concatenating(*transform);
    // The lengths of the two transformed unit vectors, so a turn alone changes nothing. The larger
    // one counts when the picture is stretched unevenly.
    return std::max(std::hypot(t.a, t.b), std::hypot(t.c, t.d));
}
