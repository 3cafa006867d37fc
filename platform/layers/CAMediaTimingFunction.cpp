#include "platform/layers/CAMediaTimingFunction.h"

#include <algorithm>
#include <cmath>

namespace {

// One coordinate of the curve at its parameter.
double along(double control1, double control2, double t) {
    const double rest = 1 - t;
    return 3 * rest * rest * t * control1 + 3 * rest * t * t * control2 + t * t * t;
}

} // namespace

double CAMediaTimingFunction::operator()(double time) const {
    if (time <= 0 || time >= 1 || (x1 == y1 && x2 == y2)) return time;
    // Time never runs backwards along the curve, so halving always ends at the one right place.
    double low = 0, high = 1, t = time;
    for (int step = 0; step < 60 && high - low > 1e-12; ++step) {
        const double error = along(x1, x2, t) - time;
        if (std::abs(error) < 1e-12) break;
        (error > 0 ? high : low) = t;
        const double slope = 3 * ((1 - t) * (1 - t) * x1 + 2 * (1 - t) * t * (x2 - x1) + t * t * (1 - x2));
        const double newton = t - error / slope;
        t = newton > low && newton < high ? newton : (low + high) / 2;
    }
    return along(y1, y2, t);
}
