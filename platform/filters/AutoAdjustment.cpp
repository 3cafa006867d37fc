/*
 * Looks at how bright and how colourful a picture is and derives three filters that improve it. A
 * small copy is drawn and counted into a histogram; its percentiles set the ends and the bend of a
 * tone curve, its mean saturation sets the vibrance, and the parts in deep shadow and bright light
 * set how far those are corrected. Pictures without an extent, with an endless one or with hardly
 * an opaque pixel get no filters.
 */
#include "platform/filters/CIFilter.h"
#include "platform/filters/EachPixel.h"
#include "platform/filters/Placement.h"
#include "platform/filters/Rendering.h"

#include <array>

using namespace filters;

namespace {

// How the brightness of a picture is spread; the square root of the light, as tone curves see it.
class Histogram {
public:
    explicit Histogram(const Pixels& pixels) {
        for (std::size_t i = 0; i < pixels.count(); ++i) {
            const Color c = loops::Planes(pixels)[i];
            // Pixels that are more than half transparent count neither here nor in the total.
            if (c.alpha < 0.5f) continue;
            const float highest = std::max({c.red, c.green, c.blue}), lowest = std::min({c.red, c.green, c.blue});
            // Holding the luminance within 0 and 1 keeps the index inside the array. A luminance
            // of 0.25 has the root 0.5, and 127.5 + 0.5 gives bin 128.
            ++counts[std::size_t(std::sqrt(held(luminance(c), 0, 1)) * float(counts.size() - 1) + 0.5f)];
            // With 1 as the highest and 0.25 as the lowest channel this adds 0.5; grey adds 0, and
            // so does black, which would otherwise divide by zero.
            saturation += highest > 0 ? 1 - std::sqrt(std::max(lowest, 0.0f) / highest) : 0;
            ++total;
        }
    }

    bool isEmpty() const { return total == 0; }
    // Ask isEmpty() first: without counted pixels this and partBelow() divide by zero.
    double meanSaturation() const { return saturation / total; }

    // So much of the picture is at most as bright.
    double brightnessAt(double part) const {
        double sum = 0;
        for (std::size_t i = 0; i < counts.size(); ++i) {
            sum += counts[i];
            // The first bin at which the running count exceeds the wanted part. For a part of 1
            // none does, and the result is 1.
            if (sum > part * total) return double(i) / double(counts.size() - 1);
        }
        return 1;
    }
    double partBelow(double brightness) const {
        double sum = 0;
        // For 0.25 the limit is 63.75, so bins 0 to 63 are counted.
        for (std::size_t i = 0; double(i) < brightness * double(counts.size() - 1); ++i)
            sum += counts[i];
        return sum / total;
    }

private:
    std::array<int, 256> counts{};
    double saturation = 0;
    int total = 0;
};

Histogram histogram(const Ref<CIImage>& image) {
    // A small copy tells enough.
    constexpr double longest = 256;
    const double length = std::max(image->extent().width(), image->extent().height());
    // A side of 4000 is 15.6 times too long, which takes 4 halvings and leaves 250.
    const int times = length > longest ? int(std::ceil(std::log2(length / longest))) : 0;
    const Ref<CIImage> copy = times > 0 ? reduced(image, times, times) : image;
    const Area all = Area::covering(copy->extent());
    return Histogram(Rendering(*copy, all).readAll(*copy, all, Form::lightColor));
}

} // namespace

std::vector<CIFilter> CIImage::autoAdjustmentFilters() const {
    if (extent().isEmpty() || extent().isInfinite()) return {};
    const Histogram spread = histogram(const_cast<CIImage*>(this));
    if (spread.isEmpty()) return {};

    // Black and white go to where the picture has its darkest and brightest parts, if they are not too far away.
    const double darkest = spread.brightnessAt(0.005), brightest = spread.brightnessAt(0.995);
    // Black is at most 0.15 and white at least 0.7, so the range never falls below 0.55 and can be
    // divided by.
    const double black = std::min(darkest * 0.9, 0.15), white = std::max(brightest, 0.7), range = white - black;
    const double middle = (spread.brightnessAt(0.5) - black) / range;
    // A dark median lifts the middle and a bright one lowers it. With black 0.09, white 0.9 and a
    // median of 0.4, the middle is 0.383 and the lift 0.029. A nearly flat picture is not bent.
    const double lift = brightest - darkest > 0.05 ? std::clamp((0.5 - middle) * 0.25, -0.06, 0.08) : 0;
    const auto point = [&](int quarter) {
        const double t = quarter / 4.0;
        // The parabola is 0 at both ends and 1 in the middle, so the lift leaves black at 0 and
        // white at 1.
        return CGPoint{black + range * t, t + lift * 4 * t * (1 - t)};
    };
    // Without any colour there is none to bring out.
    const double saturation = spread.meanSaturation();
    const double vibrance = saturation > 0.02 ? std::clamp((0.35 - saturation) * 0.6, 0.0, 0.25) : 0;
    // Highlights stay at 1 until more than 15% of the picture lies above 0.85; with 40% there the
    // amount is 0.8. Shadows stay at 0 until more than 25% lies below 0.25; with 50% it is 0.2.
    return {
        CIFilter("CIVibrance", {{"inputAmount", vibrance}}),
        CIFilter("CIHighlightShadowAdjust",
                 {{"inputHighlightAmount", 1 - std::clamp((1 - spread.partBelow(0.85) - 0.15) * 0.8, 0.0, 0.35)},
                  {"inputShadowAmount", std::clamp((spread.partBelow(0.25) - 0.25) * 0.8, 0.0, 0.4)}}),
        CIFilter("CIToneCurve", {{"inputPoint0", point(0)},
                                 {"inputPoint1", point(1)},
                                 {"inputPoint2", point(2)},
                                 {"inputPoint3", point(3)},
                                 {"inputPoint4", point(4)}}),
    };
}
