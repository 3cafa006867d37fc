/*
 * Measures colour adjustments, sharpening, blurs and an outline on computed pictures. Each filter
 * chain is put together first and then handed to painting(), which times only the rendering into a
 * bitmap. Some results are judged by their time, and the ten adjustments by their ratio to a
 * single one.
 */
#include "bench/drawing/Filters.h"

#include "bench/support/Bench.h"
#include "platform/filters/Blurs.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/DetailFilters.h"
#include "platform/graphics/CGImage.h"

#include <cmath>

using namespace filters;

namespace {

Ref<CIImage> photo(int width, int height) {
    QImage image(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Stays between 7 and 247, so it fits a colour channel. At the top left corner it is
            // 127, which gives red 127, green 63 and blue 0.
            const int light = int(127 + 120 * std::sin(x / 31.0) * std::cos(y / 47.0));
            image.setPixel(x, y, qRgb(light, (light + x * 255 / width) / 2, y * 255 / height));
        }
    }
    return make<CIImage>(make<CGImage>(image));
}

// The context and the target are made once, outside the measured time. The target is as large as
// the extent of the image, so that extent must be finite.
double painting(const Ref<CIImage>& image) {
    const CIContext context;
    const CGRect all = image->extent();
    QImage target(int(all.width()), int(all.height()), QImage::Format_ARGB32_Premultiplied);
    return milliseconds([&] { context.render(image, all, target.bits(), target.bytesPerLine()); }, 15);
}

// Ten steps, each taking the result of the one before. Kinds that occur twice are kept apart by
// others, so equal neighbours can't simply be merged.
Ref<CIImage> tenAdjustments(Ref<CIImage> image) {
    image = exposureAdjust(image, 0.3);
    image = colorMatrix(image, {.red = {1.1f, 0, 0, 0}, .blue = {0, 0, 0.9f, 0}});
    image = highlightShadowAdjust(image, 0.8, 0.3);
    image = toneCurve(image, {CGPoint(0, 0), {0.25, 0.3}, {0.5, 0.5}, {0.75, 0.7}, {1, 1}});
    image = vibrance(image, 0.4);
    image = exposureAdjust(image, -0.2);
    image = colorMatrix(image, {.red = {0.9f, 0.1f, 0, 0}, .bias = {0.01f, 0.01f, 0.01f, 0}});
    image = vibrance(image, -0.1);
    image = highlightShadowAdjust(image, 1.1, -0.1);
    return vignette(image, 0.5, 1.6);
}

} // namespace

void measureFilters() {
    const auto large = photo(1600, 1200), preview = photo(800, 600), square = photo(2048, 2048);
    const double one = painting(exposureAdjust(large, 0.3)), ten = painting(tenAdjustments(large));
    std::printf("1600-point picture: one adjustment %.2f ms, ten %.2f ms\n", one, ten);
    // If each adjustment cost a pass of its own, the ratio would be near ten. Times of 3 ms and
    // 4.5 ms would give 1.5.
    report("ten chained colour adjustments / one", ten / one, 2, "x");

    const auto edited = sharpenLuminance(unsharpMask(tenAdjustments(preview), 10, 0.5), 0.6);
    report("an 800-point preview with definition and sharpness", painting(edited), 10, "ms");
    // Cropped to the picture, so the margin that a blur adds is not painted.
    report("a bokeh of radius 190 on 2048 x 2048", painting(bokehBlur(square, 190)->cropped(square->extent())), 1000,
           "ms");
    report("a blur of radius 190 on 2048 x 2048", painting(gaussianBlur(square, 190)->cropped(square->extent())), 33,
           "ms");
    report("an outline of 240 pixels around 1080 x 1080", painting(morphologyMaximum(photo(1080, 1080), 240)), 250,
           "ms");
}
