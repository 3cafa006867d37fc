#include "platform/layers/PixelSource.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// From parts of the bounds to a space where the gradient runs from 0 to 1. The colours of an axial and a radial
// gradient stretch with the layer; the rays of a conic one keep their angles.
QTransform unitSpace(const GradientValues& gradient, const CGRect& bounds) {
    const double dx = gradient.endPoint.x - gradient.startPoint.x, dy = gradient.endPoint.y - gradient.startPoint.y;
    const QTransform toStart = QTransform::fromTranslate(-gradient.startPoint.x, -gradient.startPoint.y);
    switch (gradient.type) {
    case GradientType::axial: {
        const double squared = dx * dx + dy * dy;
        return squared > 0 ? toStart * QTransform(dx / squared, 0, dy / squared, 0, 0, 0)
                           : QTransform(0, 0, 0, 0, 1, 0);
    }
    case GradientType::radial: {
        const double across = dx != 0 ? std::abs(dx) : std::abs(dy), down = dy != 0 ? std::abs(dy) : std::abs(dx);
        return across > 0 ? toStart * QTransform::fromScale(1 / across, 1 / down) : QTransform(0, 0, 0, 0, 1, 0);
    }
    case GradientType::conic: {
        const double width = bounds.width(), height = bounds.height(), length = std::hypot(dx * width, dy * height);
        const double cosine = length > 0 ? dx * width / length : 1, sine = length > 0 ? dy * height / length : 0;
        return toStart * QTransform::fromScale(width, height) * QTransform(cosine, -sine, sine, cosine, 0, 0);
    }
    }
    return {};
}

Pixel byte(float value) {
    return Pixel(int(value * 255 + 0.5f));
}

} // namespace

GradientSource::GradientSource(const GradientValues& gradient, const CGRect& bounds, const QTransform& toLayer)
    : type(gradient.type)
    , toGradient(toLayer * QTransform::fromTranslate(-bounds.minX(), -bounds.minY()) *
                 QTransform::fromScale(1 / bounds.width(), 1 / bounds.height()) * unitSpace(gradient, bounds)) {
    const std::size_t count = gradient.colors.size();
    double location = gradient.locations.empty() ? 0 : gradient.locations[0];
    for (std::size_t i = 0; i < count; ++i) {
        const double even = count > 1 ? double(i) / double(count - 1) : 0;
        location = std::max(location, i < gradient.locations.size() ? gradient.locations[i] : even);
        const UIColor& color = gradient.colors[i];
        const auto channel = [&](double value) {
            return float(std::clamp(value, 0.0, 1.0) * std::clamp(color.alpha(), 0.0, 1.0));
        };
        stops.push_back({location, {channel(1), channel(color.red()), channel(color.green()), channel(color.blue())}});
    }
}

Pixel GradientSource::colorAt(double place) const {
    const auto next = std::upper_bound(stops.begin(), stops.end(), place,
                                       [](double value, const Stop& stop) { return value < stop.location; });
    const auto pixel = [](const std::array<float, 4>& c) {
        return byte(c[0]) << 24 | byte(c[1]) << 16 | byte(c[2]) << 8 | byte(c[3]);
    };
    if (next == stops.begin()) return pixel(next->color);
    const Stop& before = next[-1];
    if (next == stops.end()) return pixel(before.color);
    const auto part = float((place - before.location) / (next->location - before.location));
    std::array<float, 4> color{};
    for (int i = 0; i < 4; ++i)
        color[i] = before.color[i] + (next->color[i] - before.color[i]) * part;
    return pixel(color);
}

void GradientSource::read(int y, int begin, int end, Pixel* row) const {
    if (stops.empty()) {
        std::fill(row, row + (end - begin), Pixel(0));
        return;
    }
    const QTransform& t = toGradient;
    for (int column = begin; column < end; ++column) {
        const double x = column + 0.5, down = y + 0.5, w = x * t.m13() + down * t.m23() + t.m33();
        const double u = (x * t.m11() + down * t.m21() + t.m31()) / w, v = (x * t.m12() + down * t.m22() + t.m32()) / w;
        double place = u;
        if (type == GradientType::radial) place = std::sqrt(u * u + v * v);
        if (type == GradientType::conic) {
            place = std::atan2(v, u) / (2 * std::numbers::pi);
            if (place < 0) place += 1;
        }
        *row++ = colorAt(place);
    }
}
