#include "PhotoEditorKit/model/AutoValues.h"

#include "platform/filters/CIFilter.h"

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
    std::ranges::sort(points, {}, &CGPoint::x);
    return points;
}

// Says with our adjustments what a tone curve does.
void addToneCurve(const std::vector<CGPoint>& points, Values& values) {
    if (points.size() < 2) return;
    const auto lastDark = std::find_if(points.rbegin(), points.rend(), [](CGPoint point) { return point.y <= 0.02; });
    const auto firstBright = std::ranges::find_if(points, [](CGPoint point) { return point.y >= 0.98; });
    const double black = (lastDark == points.rend() ? points.front() : *lastDark).x;
    const double white = (firstBright == points.end() ? points.back() : *firstBright).x;
    const double range = std::max(white - black, 0.2);

    const double light = std::log2(1 / range) / 1.5;
    if (std::abs(light * 100) > 1) values[exposure] = percent(light);
    if (black * 150 > 1) values[blackPoint] = std::min(black * 150, 100.0);

    const CGPoint middle = *std::ranges::min_element(points, {}, [](CGPoint point) { return std::abs(point.x - 0.5); });
    const double lift = (middle.y - (middle.x - black) / range) * 120;
    if (std::abs(lift) > 3) values[brightness] = std::clamp(lift, -100.0, 100.0);
}

} // namespace

Values autoValues(const Ref<CIImage>& image) {
    Values values;
    for (const CIFilter& filter : image->autoAdjustmentFilters()) {
        const auto number = [&](const char* key) { return filter.value<double>(QLatin1StringView(key)); };
        if (filter.name() == u"CIVibrance") {
            if (const double* amount = number("inputAmount")) values[vibrance] = percent(*amount);
        } else if (filter.name() == u"CIHighlightShadowAdjust") {
            if (const double* amount = number("inputHighlightAmount")) values[highlights] = percent(*amount - 1);
            if (const double* amount = number("inputShadowAmount")) values[shadows] = percent(*amount);
        } else if (filter.name() == u"CIToneCurve") {
            addToneCurve(curvePoints(filter), values);
        }
    }
    return values;
}
