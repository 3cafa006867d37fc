#include "Vantile/video/model/SpeedCurvePoint.h"

#include "platform/foundation/Coder.h"

#include <algorithm>

namespace {

double unclampedSpeed(const std::vector<SpeedCurvePoint>& points, double position) {
    if (points.size() == 1 || position <= points.front().position) return points.front().speed;
    if (position >= points.back().position) return points.back().speed;

    std::size_t i = 0;
    while (i + 2 < points.size() && !(points[i].position <= position && position <= points[i + 1].position))
        ++i;
    const SpeedCurvePoint &left = points[i], &right = points[i + 1];
    const double width = right.position - left.position;
    if (!(width > 1e-9)) return left.speed;

    const SpeedCurvePoint &before = points[i > 0 ? i - 1 : i], &after = points[std::min(i + 2, points.size() - 1)];
    const auto slope = [](const SpeedCurvePoint& from, const SpeedCurvePoint& to) {
        return (to.speed - from.speed) / std::max(to.position - from.position, 1e-9);
    };
    const double leftSlope = slope(before, right), rightSlope = slope(left, after);
    const double t = (position - left.position) / width, t2 = t * t, t3 = t2 * t;
    return left.speed * (2 * t3 - 3 * t2 + 1) + width * leftSlope * (t3 - 2 * t2 + t) +
           right.speed * (3 * t2 - 2 * t3) + width * rightSlope * (t3 - t2);
}

} // namespace

void SpeedCurvePoint::fields(Coder& c) {
    c.required("position", position);
    c.required("speed", speed);
}

double speedCurveSpeed(const std::vector<SpeedCurvePoint>& points, double position) {
    if (points.empty()) return 1;
    const double speed = unclampedSpeed(points, position);
    // What is no number plays at the lowest speed.
    return speed > 0.1 ? std::min(speed, 5.0) : 0.1;
}

double speedCurveDuration(const std::vector<SpeedCurvePoint>& points, double start, double end) {
    if (!(start < end) || points.size() < 2) return std::max(end - start, 0.0);
    const int count = std::max(2, int((end - start) * 240));
    const double step = (end - start) / count;
    double sum = (1 / speedCurveSpeed(points, start) + 1 / speedCurveSpeed(points, start + count * step)) / 2;
    for (int i = 1; i < count; ++i)
        sum += 1 / speedCurveSpeed(points, start + i * step);
    return sum * step;
}
