#include "platform/graphics/Blur.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

// One axis of a blur: cells of 2^halvings pixels, on a grid that begins at pixel 0 of the target, so that neighbouring
// parts of a picture fit together.
struct Axis {
    Axis(double sigma, double offset, int sourceBegin, int sourceEnd, int begin, int end);

    // The weight of the pixels in a cell that belong to the source.
    double inside(int cell) const {
        const int low = std::max(cell << halvings, sourceBegin), high = std::min((cell + 1) << halvings, sourceEnd);
        return double(std::max(high - low, 0)) / (1 << halvings);
    }
    int count() const { return last - first + 1; }
    int reach() const { return int(kernel.size()) / 2; }
    // Where a pixel of the result lies between two cells.
    double place(int pixel) const { return (pixel + 0.5 - offset) / (1 << halvings) - 0.5; }

    int halvings = 0;
    double offset;
    int sourceBegin, sourceEnd;
    // The cells that the result needs.
    int first, last;
    std::vector<float> kernel;
    // What the kernel finds inside the source around each cell.
    std::vector<float> strength;
};

Axis::Axis(double sigma, double offset, int sourceBegin, int sourceEnd, int begin, int end)
    : offset(offset)
    , sourceBegin(sourceBegin)
    , sourceEnd(sourceEnd) {
    halvings = sigma > 3 ? int(std::log2(sigma / 1.5)) : 0;
    // Averaging into cells and interpolating between them blur as well.
    const double cell = std::ldexp(1, halvings), added = halvings > 0 ? 0.25 : 0;
    const double rest = std::sqrt(std::max(sigma * sigma / (cell * cell) - added, 0.0));
    const int radius = int(std::ceil(3 * rest));
    kernel.resize(std::size_t(2 * radius + 1), 1);
    float sum = 0;
    for (int i = -radius; i <= radius; ++i)
        sum += kernel[std::size_t(i + radius)] = rest > 0 ? float(std::exp(-i * i / (2 * rest * rest))) : 1;
    for (float& weight : kernel)
        weight /= sum;

    first = int(std::floor(place(begin)));
    last = int(std::floor(place(end - 1))) + 1;
    for (int cellIndex = first; cellIndex <= last; ++cellIndex) {
        double found = 0;
        for (int i = -radius; i <= radius; ++i)
            found += kernel[std::size_t(i + radius)] * inside(cellIndex + i);
        strength.push_back(float(found));
    }
}

// One channel of a part of the grid.
struct Plane {
    Plane(int width, int height)
        : width(width)
        , values(std::size_t(width) * std::size_t(height)) {}
    float* row(int y) { return values.data() + std::size_t(y) * std::size_t(width); }
    const float* row(int y) const { return values.data() + std::size_t(y) * std::size_t(width); }

    int width;
    std::vector<float> values;
};

[[gnu::target_clones("avx2", "default")]]
void addScaled(float* sums, const float* values, float weight, int count) {
    for (int i = 0; i < count; ++i)
        sums[i] += values[i] * weight;
}

// The averages of the cells that the kernels look at.
Plane reduced(const Bitmap& source, int shift, const Axis& x, const Axis& y) {
    const int firstX = x.first - x.reach(), firstY = y.first - y.reach();
    Plane plane(x.count() + 2 * x.reach(), y.count() + 2 * y.reach());
    const int top = std::max(firstY << y.halvings, y.sourceBegin);
    const int bottom = std::min((y.last + y.reach() + 1) << y.halvings, y.sourceEnd);
    const int left = std::max(firstX << x.halvings, x.sourceBegin);
    const int right = std::min((x.last + x.reach() + 1) << x.halvings, x.sourceEnd);
    const float share = std::ldexp(1.0f, -x.halvings - y.halvings);
    for (int line = top; line < bottom && left < right; ++line) {
        const Pixel* pixels = source.at(left, line);
        float* sums = plane.row((line >> y.halvings) - firstY);
        for (int column = left; column < right; ++column)
            sums[(column >> x.halvings) - firstX] += float(int(*pixels++ >> shift & 255)) * share;
    }
    return plane;
}

Plane blurred(const Plane& cells, const Axis& x, const Axis& y, bool isNormalized) {
    Plane across(x.count(), y.count() + 2 * y.reach()), result(x.count(), y.count());
    for (int line = 0; line < y.count() + 2 * y.reach(); ++line) {
        for (std::size_t i = 0; i < x.kernel.size(); ++i)
            addScaled(across.row(line), cells.row(line) + i, x.kernel[i], x.count());
    }
    for (int line = 0; line < y.count(); ++line) {
        for (std::size_t i = 0; i < y.kernel.size(); ++i)
            addScaled(result.row(line), across.row(line + int(i)), y.kernel[i], x.count());
        if (!isNormalized) continue;
        for (int column = 0; column < x.count(); ++column) {
            const float found = x.strength[std::size_t(column)] * y.strength[std::size_t(line)];
            result.row(line)[column] *= found > 1e-4f ? 1 / found : 0;
        }
    }
    return result;
}

// Between its cells the plane rises and falls evenly.
void addTo(Bitmap& target, int shift, const Plane& plane, const Axis& x, const Axis& y) {
    struct Column {
        int cell;
        float part;
    };
    std::vector<Column> columns;
    for (int column = target.area.left(); column <= target.area.right(); ++column) {
        const double place = x.place(column) - x.first;
        columns.push_back({int(place), float(place - int(place))});
    }
    std::vector<float> between(std::size_t(plane.width));
    for (int line = target.area.top(); line <= target.area.bottom(); ++line) {
        const double place = y.place(line) - y.first;
        const auto part = float(place - int(place));
        const float *upper = plane.row(int(place)), *lower = plane.row(int(place) + (part > 0 ? 1 : 0));
        for (std::size_t i = 0; i < between.size(); ++i)
            between[i] = upper[i] + (lower[i] - upper[i]) * part;
        Pixel* pixels = target.at(target.area.left(), line);
        for (const auto& [cell, rest] : columns) {
            const float next = rest > 0 ? between[std::size_t(cell) + 1] : between[std::size_t(cell)];
            const float value = between[std::size_t(cell)] + (next - between[std::size_t(cell)]) * rest;
            *pixels++ |= Pixel(std::clamp(int(value + 0.5f), 0, 255)) << shift;
        }
    }
}

} // namespace

int blurReach(double sigma) {
    return sigma > 0 ? int(std::ceil(3 * sigma)) + 2 : 0;
}

Bitmap Blur::of(const Bitmap& source, const QRect& area) const {
    Bitmap result(area);
    const QRect& known = source.area;
    const Axis x(sigmaX, offset.x(), known.left(), known.right() + 1, area.left(), area.right() + 1);
    const Axis y(sigmaY, offset.y(), known.top(), known.bottom() + 1, area.top(), area.bottom() + 1);
    for (int shift = 24; shift >= (alphaOnly ? 24 : 0); shift -= 8)
        addTo(result, shift, blurred(reduced(source, shift, x, y), x, y, isNormalized), x, y);
    return result;
}
