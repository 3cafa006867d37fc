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
    case CAGradientLayerType::axial: {
        const double squared = dx * dx + dy * dy;
        return squared > 0 ? toStart * QTransform(dx / squared, 0, dy / squared, 0, 0, 0)
                           : QTransform(0, 0, 0, 0, 1, 0);
    }
    case CAGradientLayerType::radial: {
        const double across = dx != 0 ? std::abs(dx) : std::abs(dy), down = dy != 0 ? std::abs(dy) : std::abs(dx);
        return across > 0 ? toStart * QTransform::fromScale(1 / across, 1 / down) : QTransform(0, 0, 0, 0, 1, 0);
    }
    case CAGradientLayerType::conic: {
        const double width = bounds.width(), height = bounds.height(), length = std::hypot(dx * width, dy * height);
        const double cosine = length > 0 ? dx * width / length : 1, sine = length > 0 ? dy * height / length : 0;
        return toStart * QTransform::fromScale(width, height) * QTransform(cosine, -sine, sine, cosine, 0, 0);
    }
    }
    return {};
}

// One after the other, a hard edge as two at one place.
struct Stop {
    double location;
    // Alpha, red, green, blue; premultiplied, so that a fade to clear carries no black in.
    std::array<double, 4> color;
};

std::vector<Stop> stops(const GradientValues& gradient) {
    std::vector<Stop> result;
    const std::size_t count = gradient.colors.size();
    for (std::size_t i = 0; i < count; ++i) {
        const double even = count > 1 ? double(i) / double(count - 1) : 0;
        const double location = i < gradient.locations.size() ? gradient.locations[i] : even;
        const UIColor& color = gradient.colors[i];
        const auto part = [](double value) { return std::clamp(value, 0.0, 1.0); };
        const double alpha = part(color.alpha());
        result.push_back({result.empty() ? location : std::max(location, result.back().location),
                          {alpha, part(color.red()) * alpha, part(color.green()) * alpha, part(color.blue()) * alpha}});
    }
    return result;
}

Pixel between(const Stop& before, const Stop& after, double location) {
    const double part = (location - before.location) / (after.location - before.location);
    Pixel pixel = 0;
    for (std::size_t i = 0; i < 4; ++i)
        pixel = pixel << 8 | Pixel(std::lround((before.color[i] + (after.color[i] - before.color[i]) * part) * 255));
    return pixel;
}

// Finer than any screen can show.
constexpr int fineness = 1024;

} // namespace

GradientSource::GradientSource(const GradientValues& gradient, const CGRect& bounds, const QTransform& toLayer)
    : type(gradient.type)
    , toGradient(toLayer * QTransform::fromTranslate(-bounds.minX(), -bounds.minY()) *
                 QTransform::fromScale(1 / bounds.width(), 1 / bounds.height()) * unitSpace(gradient, bounds)) {
    const std::vector<Stop> all = stops(gradient);
    if (all.empty()) return;
    firstLocation = all.front().location;
    const double length = all.back().location - firstLocation;
    perLocation = length > 0 ? (fineness - 1) / length : 1e9;
    std::size_t next = 1;
    for (int i = 0; i < fineness; ++i) {
        const double location = firstLocation + length * i / (fineness - 1);
        while (next < all.size() && all[next].location <= location)
            ++next;
        const Stop& before = all[next - 1];
        colors.push_back(
            between(before, next < all.size() ? all[next] : Stop{before.location + 1, before.color}, location));
    }
    // Before a hard edge at its very beginning the first colour shows.
    colors.front() = between(all.front(), {firstLocation + 1, all.front().color}, firstLocation);
}

template <class Place>
void GradientSource::readColors(int y, int begin, int end, Pixel* row, Place place) const {
    const QTransform& t = toGradient;
    const double u = (y + 0.5) * t.m21() + t.m31(), v = (y + 0.5) * t.m22() + t.m32(),
                 w = (y + 0.5) * t.m23() + t.m33();
    for (int column = begin; column < end; ++column) {
        const double x = column + 0.5, scale = t.isAffine() ? 1 : 1 / (x * t.m13() + w);
        const double index =
            (place((x * t.m11() + u) * scale, (x * t.m12() + v) * scale) - firstLocation) * perLocation;
        *row++ = colors[std::size_t(std::min(std::max(index + 0.5, 0.0), fineness - 1.0))];
    }
}

void GradientSource::read(int y, int begin, int end, Pixel* row) const {
    switch (type) {
    case CAGradientLayerType::axial:
        return readColors(y, begin, end, row, [](double u, double) { return u; });
    case CAGradientLayerType::radial:
        return readColors(y, begin, end, row, [](double u, double v) { return std::sqrt(u * u + v * v); });
    case CAGradientLayerType::conic:
        return readColors(y, begin, end, row, [](double u, double v) {
            const double turns = std::atan2(v, u) / (2 * std::numbers::pi);
            return turns < 0 ? turns + 1 : turns;
        });
    }
}
