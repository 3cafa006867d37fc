#include "platform/graphics/Blur.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <vector>

namespace {

// A blur works on cells of 2^halvings pixels, with a kernel of so many cells to each side.
struct Cells {
    explicit Cells(double pixels);

    int halvings;
    double sigma;
    int radius;
};

Cells::Cells(double pixels)
    : halvings(pixels > 3 ? int(std::log2(pixels / 1.5)) : 0) {
    // Averaging into cells and interpolating between them blur as well.
    const double cell = std::ldexp(1, halvings), added = halvings > 0 ? 0.25 : 0;
    sigma = std::sqrt(std::max(pixels * pixels / (cell * cell) - added, 0.0));
    radius = int(std::ceil(3 * sigma));
}

// One axis of a blur. Its cells lie on a grid that begins at pixel 0 of the target, so that neighbouring parts of a
// picture fit together.
struct Axis {
    Axis(double sigma, double offset, int sourceBegin, int sourceEnd, int begin, int end);

    int reach() const { return int(kernel.size()) / 2; }
    // All cells that the result looks at.
    int begin() const { return first - reach(); }
    int count() const { return last - first + 1 + 2 * reach(); }
    // Where a pixel of the result lies between two cells.
    double place(int pixel) const { return (pixel + 0.5 - offset) / (1 << halvings) - 0.5; }

    int halvings = 0;
    double offset;
    int sourceBegin, sourceEnd;
    // The cells between which the result lies.
    int first, last;
    std::vector<float> kernel;
    // How much of its weight the kernel finds inside the source, around each of them.
    std::vector<float> strength;
};

Axis::Axis(double sigma, double offset, int sourceBegin, int sourceEnd, int begin, int end)
    : offset(offset)
    , sourceBegin(sourceBegin)
    , sourceEnd(sourceEnd) {
    const Cells cells(sigma);
    halvings = cells.halvings;
    const double cell = std::ldexp(1, halvings), rest = cells.sigma;
    const int radius = cells.radius;
    float sum = 0;
    for (int i = -radius; i <= radius; ++i) {
        kernel.push_back(rest > 0 ? float(std::exp(-i * i / (2 * rest * rest))) : 1);
        sum += kernel.back();
    }
    for (float& weight : kernel)
        weight /= sum;

    first = int(std::floor(place(begin)));
    last = int(std::floor(place(end - 1))) + 1;
    for (int middle = first; middle <= last; ++middle) {
        double found = 0;
        for (int i = -radius; i <= radius; ++i) {
            const int low = std::max((middle + i) << halvings, sourceBegin);
            const int high = std::min((middle + i + 1) << halvings, sourceEnd);
            found += kernel[std::size_t(i + radius)] * std::max(high - low, 0) / cell;
        }
        strength.push_back(float(found));
    }
}

// The channels of each pixel follow one another, or the alpha stands alone.
using Row = std::vector<float>;

[[gnu::target_clones("avx2", "default")]]
void addScaled(float* sums, const float* values, float weight, int count) {
    for (int i = 0; i < count; ++i)
        sums[i] += values[i] * weight;
}

[[gnu::target_clones("avx2", "default")]]
void addBytes(float* sums, const std::uint8_t* bytes, int count) {
    for (int i = 0; i < count; ++i)
        sums[i] += bytes[i];
}

[[gnu::target_clones("avx2", "default")]]
void addAlpha(float* sums, const Pixel* pixels, int count) {
    for (int i = 0; i < count; ++i)
        sums[i] += float(int(pixels[i] >> 24));
}

// Works out row after row, and keeps only those that the next ones look at.
class Softener {
public:
    Softener(const Blur& blur, const Bitmap& source, const QRect& area)
        : source(source)
        , x(blur.sigmaX, blur.offset.x(), source.area.left(), source.area.right() + 1, area.left(), area.right() + 1)
        , y(blur.sigmaY, blur.offset.y(), source.area.top(), source.area.bottom() + 1, area.top(), area.bottom() + 1)
        , channels(blur.alphaOnly ? 1 : 4)
        , isNormalized(blur.isNormalized)
        , across(y.kernel.size())
        , line(std::size_t(source.area.width() * channels))
        , cells(std::size_t(x.count() * channels))
        , between(std::size_t((x.last - x.first + 1) * channels)) {
        for (int column = area.left(); column <= area.right(); ++column) {
            const double place = x.place(column) - x.first;
            columns.push_back({int(place) * channels, float(place - int(place))});
        }
    }

    void paint(Bitmap& target);

private:
    struct Numbered {
        int number = INT_MIN;
        Row values;
    };
    struct Column {
        int cell;
        float part;
    };

    const Row& acrossRow(int number);
    const Row& softRow(int number);
    void readCells(int number);

    const Bitmap& source;
    const Axis x, y;
    const int channels;
    const bool isNormalized;

    std::vector<Numbered> across;
    std::array<Numbered, 2> soft;
    Row line, cells, between;
    std::vector<Column> columns;
};

// The averages of the pixels in a row of cells; clear outside of the source.
void Softener::readCells(int number) {
    std::fill(cells.begin(), cells.end(), 0.0f);
    std::fill(line.begin(), line.end(), 0.0f);
    const int top = std::max(number << y.halvings, y.sourceBegin),
              bottom = std::min((number + 1) << y.halvings, y.sourceEnd);
    const int left = std::max(x.begin() << x.halvings, x.sourceBegin);
    const int right = std::min((x.begin() + x.count()) << x.halvings, x.sourceEnd);
    if (top >= bottom || left >= right) return;
    for (int each = top; each < bottom; ++each) {
        const Pixel* pixels = source.at(left, each);
        if (channels == 1) {
            addAlpha(line.data(), pixels, right - left);
        } else {
            addBytes(line.data(), reinterpret_cast<const std::uint8_t*>(pixels), 4 * (right - left));
        }
    }
    const float share = std::ldexp(1.0f, -x.halvings - y.halvings);
    const float* values = line.data();
    for (int column = left; column < right; ++column) {
        float* cell = cells.data() + ((column >> x.halvings) - x.begin()) * channels;
        for (int channel = 0; channel < channels; ++channel)
            cell[channel] += *values++ * share;
    }
}

const Row& Softener::acrossRow(int number) {
    Numbered& row = across[std::size_t(number - y.begin()) % across.size()];
    if (row.number == number) return row.values;
    row.number = number;
    readCells(number);
    row.values.assign(between.size(), 0);
    for (std::size_t i = 0; i < x.kernel.size(); ++i)
        addScaled(row.values.data(), cells.data() + i * std::size_t(channels), x.kernel[i], int(between.size()));
    return row.values;
}

const Row& Softener::softRow(int number) {
    Numbered& row = soft[std::size_t(number - y.first) % 2];
    if (row.number == number) return row.values;
    row.number = number;
    row.values.assign(between.size(), 0);
    for (int i = 0; i < int(y.kernel.size()); ++i)
        addScaled(row.values.data(), acrossRow(number - y.reach() + i).data(), y.kernel[std::size_t(i)],
                  int(between.size()));
    if (isNormalized) {
        for (std::size_t i = 0; i < between.size(); ++i) {
            const float found = x.strength[i / std::size_t(channels)] * y.strength[std::size_t(number - y.first)];
            row.values[i] *= found > 1e-4f ? 1 / found : 0;
        }
    }
    return row.values;
}

// Between the cells the values rise and fall evenly.
void Softener::paint(Bitmap& target) {
    for (int number = target.area.top(); number <= target.area.bottom(); ++number) {
        const double place = y.place(number);
        const int upper = int(std::floor(place));
        const auto part = float(place - upper);
        std::fill(between.begin(), between.end(), 0.5f);
        addScaled(between.data(), softRow(upper).data(), 1 - part, int(between.size()));
        if (part > 0) addScaled(between.data(), softRow(upper + 1).data(), part, int(between.size()));

        Pixel* pixels = target.at(target.area.left(), number);
        for (const auto& [cell, rest] : columns) {
            const float* left = between.data() + cell;
            const float* right = rest > 0 ? left + channels : left;
            const auto value = [&](int channel) {
                return Pixel(int(left[channel] + (right[channel] - left[channel]) * rest));
            };
            *pixels++ = channels == 1 ? value(0) << 24 : value(3) << 24 | value(2) << 16 | value(1) << 8 | value(0);
        }
    }
}

} // namespace

int blurReach(double sigma) {
    // Beyond any screen it makes no difference any more, but would still take memory.
    constexpr double furthest = 4096;
    return sigma > 0 ? int(std::min(std::ceil(3 * sigma) + 2, furthest)) : 0;
}

int blurSight(double sigma) {
    if (sigma <= 0) return 0;
    const Cells cells(sigma);
    return (cells.radius + 2) << cells.halvings;
}

Bitmap Blur::of(const Bitmap& source, const QRect& area) const {
    Bitmap result(area);
    if (!area.isEmpty() && !source.area.isEmpty()) Softener(*this, source, area).paint(result);
    return result;
}
