/*
 * Mixes the pictures of two overlapping clips and fades their sound. The picture transitions keep
 * no state between frames: each computes its result from the two pictures, the progress and the
 * size alone. The sound transition works ahead instead, and adds a volume node for the start or
 * end of a clip to the parameters of its track.
 */
#include "composition/Transitions.h"

#include "composition/AudioConfiguration.h"
#include "composition/Fitting.h"
#include "platform/filters/Compositing.h"
#include "platform/filters/Transitions.h"

#include <cmath>

namespace {

// Two parabolas that meet at 0.5 with the same slope, so the movement has no jerk. 0.25 gives
// 0.125 and 0.75 gives 0.875.
double eased(double x) {
    return x < 0.5 ? 2 * x * x : 4 * x - 2 * x * x - 1;
}

Ref<CIImage> shifted(const Ref<CIImage>& image, double x, double y) {
    return image->transformed(CGAffineTransform::translation(x, y));
}

void fade(AVMutableAudioMixInputParameters& parameters, const CMTimeRange& range, double from, double to,
          std::function<double(double)> course) {
    const auto volume = make<VolumeAudioConfiguration>(range, from, to);
    volume->timingFunction = std::move(course);
    appendAudioProcessingNode(parameters, volume);
}

} // namespace

Ref<CIImage> NoneTransition::renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>& background, double,
                                         CGSize) const {
    return foreground->composited(background);
}

Ref<CIImage> CrossDissolveTransition::renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>& background,
                                                  double tween, CGSize) const {
    // The ending clip comes first, because the dissolve runs from its first picture to its second.
    return filters::dissolveTransition(background, foreground, tween);
}

Ref<CIImage> SwipeTransition::renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>& background, double tween,
                                          CGSize) const {
    const CGRect& extent = foreground->extent();
    return filters::swipeTransition(background, foreground, extent, 0, extent.width(), tween);
}

Ref<CIImage> PushTransition::renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>& background, double tween,
                                         CGSize size) const {
    // Both pictures move by the same amount, so their edges stay together. At a width of 960 and a
    // tween of 0.25, the old clip is at 120 and the new one at 120 - 960 = -840.
    const double way = size.width * eased(tween);
    return shifted(background, way, 0)->composited(shifted(foreground, way - size.width, 0));
}

Ref<CIImage> BoundingUpTransition::renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>& background,
                                               double tween, CGSize size) const {
    // The scale is 1 at both ends and 1.1 half way. The first term of the offset keeps the lower
    // edge in place while the picture swells, the second is the way still to go. At a height of
    // 540, half way gives -54 + 270 = 216, so the new clip covers the lower edge of the old one at
    // 270.
    const double part = eased(tween), scale = 1 + 0.2 * (0.5 - std::abs(0.5 - part));
    // From the lower left corner.
    const CGAffineTransform rising{scale, 0, 0, scale, 0, size.height * (1 - scale) + size.height * (1 - part)};
    return foreground->transformed(rising)->composited(shifted(background, 0, -size.height * part));
}

Ref<CIImage> FadeTransition::renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>& background, double tween,
                                         CGSize) const {
    // The old clip is gone by the middle and the new one appears only after it: at 0.25 the old
    // one has an alpha of 0.5, at 0.5 both have 0, and at 0.75 the new one has 0.5.
    return applyingAlpha(foreground, std::max((tween - 0.5) * 2, 0.0))
        ->composited(applyingAlpha(background, std::max((0.5 - tween) * 2, 0.0)));
}

void FadeInOutAudioTransition::applyOutgoing(AVMutableAudioMixInputParameters& parameters,
                                             const CMTimeRange& timeRange) const {
    // Covers the last stretch of the clip. The course is steep at first: half way through it has
    // reached 1 - 0.5^4 = 0.9375.
    fade(parameters, {timeRange.end() - duration, duration}, 1, 0,
         [](double time) { return 1 - std::pow(1 - time, 4); });
}

void FadeInOutAudioTransition::applyIncoming(AVMutableAudioMixInputParameters& parameters,
                                             const CMTimeRange& timeRange) const {
    // The reverse of the outgoing course: slow at first, with only 0.0625 reached half way.
    fade(parameters, {timeRange.start, duration}, 0, 1, [](double time) { return std::pow(time, 4); });
}
