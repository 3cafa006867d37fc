#include "PhotoEditorKit/model/ImageProcessor.h"

#include "PhotoEditorKit/model/AdjustmentMatrix.h"
#include "platform/filters/Blurs.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/Compositing.h"
#include "platform/filters/DetailFilters.h"
#include "platform/filters/Placement.h"
#include "platform/graphics/UIColor.h"

namespace {

using enum AdjustmentKind;
using Image = Ref<CIImage>;
using Values = AdjustmentValues::Values;

using ColorFilter = Image (*)(const Image&, const filters::ColorMatrix&);

Image colored(const Image& image, const AdjustmentMatrix& matrix, ColorFilter filter = filters::colorMatrix) {
    if (matrix.isIdentity()) return image;
    const auto vector = [](const AdjustmentMatrix::Row& row) {
        return filters::ColorMatrix::Vector{float(row[0]), float(row[1]), float(row[2]), 0};
    };
    return filter(image, {.red = vector(matrix.rows[0]),
                          .green = vector(matrix.rows[1]),
                          .blue = vector(matrix.rows[2]),
                          .bias = vector(matrix.bias)});
}

Image withBrilliance(const Image& image, double shadows, double highlights) {
    return filters::highlightShadowAdjust(image, highlights, shadows);
}

Image withTones(const Image& image, double shadows, double highlights) {
    const double low = std::clamp(0.25 + 0.18 * shadows, 0.05, 0.7);
    const double high = std::clamp(0.75 + 0.18 * highlights, 0.52, 1.0);
    const CGSize size = image->extent().size;
    const Ref<CIImage> soft = filters::gaussianBlur(image->clampedToExtent(), 0.02 * std::min(size.width, size.height))
                                  ->cropped(image->extent());
    return filters::brightnessCurve(image, soft, {CGPoint{0, 0}, {0.25, low}, {0.5, 0.5}, {0.75, high}, {1, 1}});
}

// Calls the function with the value, where 1 is the whole range, if the kind takes part.
template <class Step>
void with(const Values& values, AdjustmentKind kind, Step step) {
    if (const auto found = values.find(kind); found != values.end()) step(found->second / 100);
}

template <class Step>
void withTonesOf(const Values& values, Step step) {
    const auto dark = values.find(shadows), bright = values.find(highlights), none = values.end();
    if (dark == none && bright == none) return;
    step(dark == none ? 0 : dark->second / 100, bright == none ? 0 : bright->second / 100);
}

Image fitted(const Image& mask, const CGRect& rect) {
    const CGRect& extent = mask->extent();
    const bool hasArea = extent.width() > 0 && extent.height() > 0;
    const bool isAsLarge =
        std::abs(extent.width() - rect.width()) <= 0.5 && std::abs(extent.height() - rect.height()) <= 0.5;
    if (!hasArea || isAsLarge) return mask;
    const auto scale = CGAffineTransform::scale(rect.width() / extent.width(), rect.height() / extent.height());
    return mask->transformed(scale)->cropped(rect);
}

} // namespace

Image ImageProcessor::apply(const Image& source, const Values& values, double wholeSide) {
    const CGRect extent = source->extent();
    const AdjustmentMatrices colors(values);
    Image image = colored(source, colors.light);
    image = colored(image, colors.tones, filters::codedColorMatrix);
    image = colored(image, colors.color);
    with(values, brilliance, [&](double v) { image = withBrilliance(image, 0.6 * v, 1 - 0.35 * std::max(v, 0.0)); });
    withTonesOf(values, [&](double dark, double bright) { image = withTones(image, dark, bright); });
    with(values, vibrance, [&](double v) { image = filters::vibrance(image, v); });
    with(values, definition, [&](double v) {
        image = filters::localContrast(image, 0.018 * std::min(extent.width(), extent.height()), 0.9 * v);
    });
    with(values, sharpness, [&](double v) {
        const double side = std::max(extent.width(), extent.height());
        image = filters::sharpenLuminance(image, 1.2 * v, side / std::min(std::max(side, wholeSide), longestPreview));
    });
    with(values, noiseReduction, [&](double v) { image = filters::noiseReduction(image, 0.1 * v, 0.4); });
    with(values, vignette, [&](double v) { image = filters::vignette(image, 2 * v, 1.6); });
    return image->cropped(extent);
}

Image ImageProcessor::invert(const Image& source, const Values& values) {
    Image image = source;
    with(values, vibrance, [&](double v) { image = filters::vibrance(image, -v); });
    withTonesOf(values, [&](double dark, double bright) { image = withTones(image, -dark, -bright); });
    with(values, brilliance, [&](double v) { image = withBrilliance(image, -0.6 * v, 1 + 0.35 * std::max(v, 0.0)); });
    const AdjustmentMatrices colors(values);
    if (const auto back = colors.color.inverted()) image = colored(image, *back);
    if (const auto back = colors.tones.inverted()) image = colored(image, *back, filters::codedColorMatrix);
    if (const auto back = colors.light.inverted()) image = colored(image, *back);
    return image;
}

Image ImageProcessor::blend(const Image& adjusted, const Image& source, const Image& mask) {
    const CGRect& extent = source->extent();
    return filters::blendWithMask(adjusted, source, fitted(mask, extent))->cropped(extent);
}

Image ImageProcessor::maskOverlay(const Image& image, const Image& mask, double opacity) {
    const CGRect& extent = image->extent();
    const Image faded = filters::colorMatrix(fitted(mask, extent), {.alpha = {0, 0, 0, float(opacity)}});
    const Image red = make<CIImage>(UIColor(1, 0, 0))->cropped(extent);
    return filters::blendWithMask(red, image, faded)->cropped(extent);
}

Image ImageProcessor::downscale(const Image& image, double scale) {
    if (!(scale > 0 && scale < 0.999)) return image;
    const CGSize size = image->extent().size * scale;
    return filters::lanczosScaleTransform(image, scale)
        ->cropped({0, 0, std::floor(size.width), std::floor(size.height)});
}
