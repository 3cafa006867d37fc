/*
 * Turns the filters that the image suggests for itself into this editor's own percent values, then
 * weakens them until they cost little detail. autoValues reads the parameters of the filters, with
 * addToneCurve for the one that has no direct counterpart. withoutLosses then tries the values on
 * a small sample and compares its ends, as endsOf counts them, before and after. The image itself
 * isn't changed.
 */
#include "PhotoEditorKit/model/AutoValues.h"

#include "PhotoEditorKit/model/ImageProcessor.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIFilter.h"
#include "platform/graphics/CGImage.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

using enum AdjustmentKind;
using Values = AdjustmentValues::Values;

double percent(double part) {
    return std::clamp(part * 100, -100.0, 100.0);
}

std::vector<CGPoint> curvePoints(const CIFilter& toneCurve) {
    std::vector<CGPoint> points;
    for (const char* key : {"inputPoint0", "inputPoint1", "inputPoint2", "inputPoint3", "inputPoint4"}) {
        if (const auto* point = toneCurve.value<CGPoint>(key)) points.push_back(*point);
    }
    // addToneCurve takes the first and last point for the ends of the curve, so they have to be in
    // order of x.
    std::ranges::sort(points, {}, &CGPoint::x);
    return points;
}

// Says with our adjustments what a tone curve does.
void addToneCurve(const std::vector<CGPoint>& points, Values& values) {
    if (points.size() < 2) return;
    // Looks for where the curve leaves black and where it reaches white. Without such a point, the
    // outermost one stands in.
    const auto lastDark = std::find_if(points.rbegin(), points.rend(), [](CGPoint point) { return point.y <= 0.02; });
    const auto firstBright = std::ranges::find_if(points, [](CGPoint point) { return point.y >= 0.98; });
    const double black = (lastDark == points.rend() ? points.front() : *lastDark).x;
    const double white = (firstBright == points.end() ? points.back() : *firstBright).x;
    // The minimum keeps the division and the logarithm below finite when both ends meet.
    const double range = std::max(white - black, 0.2);

    // The inverse of the exposure gain in AdjustmentMatrices, 2^(1.5 × part). With black at 0.1
    // and white at 0.85 the range is 0.75, and log2(1.333) / 1.5 gives about 28 percent; the black
    // point becomes 15.
    const double light = std::log2(1 / range) / 1.5;
    if (std::abs(light * 100) > 1) values[exposure] = percent(light);
    if (black * 150 > 1) values[blackPoint] = std::min(black * 150, 100.0);

    const CGPoint middle = *std::ranges::min_element(points, {}, [](CGPoint point) { return std::abs(point.x - 0.5); });
    // How far the curve's middle lies above a straight line from black to white. With the same
    // ends, a point at (0.5, 0.6) is 0.067 above it, which gives 8. Small lifts are left out.
    const double lift = (middle.y - (middle.x - black) / range) * 120;
    if (std::abs(lift) > 3) values[brightness] = std::clamp(lift, -100.0, 100.0);
}

// What a picture can lose.
struct Ends {
    // The part that has a channel at its end, where differences are gone.
    double lost = 0;
    // How bright its blackest points are, 0…255.
    int black = 0;
};

Ends endsOf(const Ref<CIImage>& image) {
    constexpr double blackest = 0.005;
    const Ref<CGImage> painted = CIContext().createCGImage(image, image->extent());
    if (!painted) return {};
    const QImage pixels = painted->pixels().convertToFormat(QImage::Format_RGB32);
    const double all = double(pixels.width()) * pixels.height();
    std::array<int, 256> counts{};
    int lost = 0;
    for (int y = 0; y < pixels.height(); ++y) {
        const auto* row = reinterpret_cast<const QRgb*>(pixels.constScanLine(y));
        for (int x = 0; x < pixels.width(); ++x) {
            const auto [lowest, highest] = std::minmax({qRed(row[x]), qGreen(row[x]), qBlue(row[x])});
            // A pixel counts once, however many of its channels are at an end.
            lost += lowest == 0 || highest == 255;
            ++counts[std::size_t(highest)];
        }
    }
    Ends ends{.lost = lost / all};
    // Climbs until the darkest 0.5 percent of the pixels are covered, so a few black specks don't
    // decide: of 100,000 pixels it takes 500.
    for (int sum = counts[0]; sum < blackest * all && ends.black < 255;)
        sum += counts[std::size_t(++ends.black)];
    return ends;
}

// Some of its points. A picture that was made smaller has no specks left, which are the first to get lost.
Ref<CIImage> sampleOf(const Ref<CIImage>& image) {
    constexpr int longest = 640;
    const Ref<CGImage> painted = CIContext().createCGImage(image, image->extent());
    // An image that is small enough, or can't be painted, is used as it is.
    if (!painted || std::max(painted->width(), painted->height()) <= longest) return image;
    return make<CIImage>(
        make<CGImage>(painted->pixels().scaled(longest, longest, Qt::KeepAspectRatio, Qt::FastTransformation)));
}

// A good photo has little to gain and much to lose: as much of the values as costs it next to nothing. What belongs
// together becomes less together, the gentle ones last.
Values withoutLosses(const Ref<CIImage>& image, const Values& values) {
    constexpr double bearableLoss = 0.003;
    constexpr int bearableVeil = 2, nearlyBlack = 12, steps = 4;
    const Ref<CIImage> sample = sampleOf(image);
    const Ends before = endsOf(sample);
    // Measured against the same sample untouched, so a photo that has already lost 2 percent may
    // lose up to 2.3.
    const auto isBearable = [&](const Values& some) {
        const Ends after = endsOf(ImageProcessor::apply(sample, some));
        // A veil only matters where there was black before: if that was at 5, 7 still passes and 8
        // doesn't.
        const bool isVeiled = before.black <= nearlyBlack && after.black > before.black + bearableVeil;
        return after.lost <= before.lost + bearableLoss && !isVeiled;
    };
    if (isBearable(values)) return values;

    Values kept;
    // Each group is tried on top of what was kept of those before it, so the order decides which
    // gets the room first. The kinds in a group share one part and keep their proportion.
    for (const auto& kinds : {std::vector{highlights, shadows}, {vibrance}, {exposure, blackPoint, brightness}}) {
        const auto with = [&](double part) {
            Values more = kept;
            for (const AdjustmentKind kind : kinds)
                if (const auto value = values.find(kind); value != values.end()) more[kind] = part * value->second;
            return more;
        };
        double low = 0, high = 1;
        // Halves the span while the upper end costs too much; if all of it is bearable, the loop
        // ends at once. With a limit at 0.6 it tries 0.5, 0.75, 0.625 and 0.5625, and keeps the
        // last. Each test renders the sample again, hence few steps.
        for (int step = 0; step < steps && !isBearable(with(high)); ++step) {
            const double middle = (low + high) / 2;
            (isBearable(with(middle)) ? low : high) = middle;
        }
        kept = with(isBearable(with(high)) ? high : low);
    }
    return kept;
}

} // namespace

Values autoValues(const Ref<CIImage>& image) {
    Values values;
    for (const CIFilter& filter : image->autoAdjustmentFilters()) {
        const auto number = [&](const char* key) { return filter.value<double>(QLatin1StringView(key)); };
        if (filter.name() == u"CIVibrance") {
            if (const double* amount = number("inputAmount")) values[vibrance] = percent(*amount);
        } else if (filter.name() == u"CIHighlightShadowAdjust") {
            // 1 is neutral for this amount, so 0.7 becomes -30. A parameter that the filter lacks
            // leaves its kind unset.
            if (const double* amount = number("inputHighlightAmount")) values[highlights] = percent(*amount - 1);
            if (const double* amount = number("inputShadowAmount")) values[shadows] = percent(*amount);
        } else if (filter.name() == u"CIToneCurve") {
            addToneCurve(curvePoints(filter), values);
        }
    }
    return values.empty() ? values : withoutLosses(image, values);
}
