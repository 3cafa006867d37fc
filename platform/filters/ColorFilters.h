#pragma once

#include "platform/filters/CIImage.h"

#include <array>

// Filters that look at each pixel alone. They work on straight colours, most of them on light; what they make darker
// than black or brighter than white the next filter still knows.
namespace filters {

// What each channel takes of red, green, blue and alpha, and what is added in the end.
struct ColorMatrix {
    using Vector = std::array<float, 4>;
    Vector red{1, 0, 0, 0}, green{0, 1, 0, 0}, blue{0, 0, 1, 0}, alpha{0, 0, 0, 1}, bias{};
};
Ref<CIImage> colorMatrix(const Ref<CIImage>& image, const ColorMatrix& matrix);
// The same with the numbers that bitmaps store, which are spread as the eye sees them.
Ref<CIImage> codedColorMatrix(const Ref<CIImage>& image, const ColorMatrix& matrix);

// Each unit doubles the light.
Ref<CIImage> exposureAdjust(const Ref<CIImage>& image, double ev);
// A smooth curve through five points, from left to right, for the square roots of the channels.
Ref<CIImage> toneCurve(const Ref<CIImage>& image, const std::array<CGPoint, 5>& points);
// The same for how bright a colour is as a whole: it keeps its hue, and a sky stays blue. With a soft copy of the
// image, small differences last, too: clouds are made darker and still are clouds.
Ref<CIImage> brightnessCurve(const Ref<CIImage>& image, const Ref<CIImage>& soft, const std::array<CGPoint, 5>& points);
// Neutral at highlights 1 and shadows 0. Black and white stay.
Ref<CIImage> highlightShadowAdjust(const Ref<CIImage>& image, double highlightAmount, double shadowAmount);
// Saturation, most of all for pale colours. -1…1.
Ref<CIImage> vibrance(const Ref<CIImage>& image, double amount);
// Darker towards the corners; brighter with a negative intensity.
Ref<CIImage> vignette(const Ref<CIImage>& image, double intensity, double radius);

enum class PhotoEffect { mono, noir, transfer, instant, process };
Ref<CIImage> photoEffect(const Ref<CIImage>& image, PhotoEffect effect);
Ref<CIImage> sepiaTone(const Ref<CIImage>& image, double intensity);
Ref<CIImage> colorPosterize(const Ref<CIImage>& image, double levels);

// Grey, as dark as the darkest channel.
Ref<CIImage> minimumComponent(const Ref<CIImage>& image);
// White, as opaque as the image is bright.
Ref<CIImage> maskToAlpha(const Ref<CIImage>& image);

} // namespace filters
