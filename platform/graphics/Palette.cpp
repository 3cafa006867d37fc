#include "platform/graphics/Palette.h"

#include <QImage>

#include <algorithm>
#include <array>
#include <cstdint>
#include <unordered_map>

namespace {

constexpr std::size_t mostColors = 255;

using Channels = std::array<float, 3>;

Channels channels(QRgb color) {
    return {float(qRed(color)), float(qGreen(color)), float(qBlue(color))};
}

// Colours are counted in bins of 5 bits a channel.
constexpr int binCount = 1 << 15;

int bin(const Channels& color) {
    return int(color[0]) >> 3 << 10 | int(color[1]) >> 3 << 5 | int(color[2]) >> 3;
}

struct Bin {
    Channels mean{};
    float count = 0;
};

// A group of bins that will share one colour.
struct Box {
    Box(std::vector<Bin>::iterator begin, std::vector<Bin>::iterator end)
        : begin(begin)
        , end(end) {
        std::array<double, 3> squares{}, sums{};
        double count = 0;
        for (auto each = begin; each != end; ++each) {
            count += each->count;
            for (int i = 0; i < 3; ++i) {
                sums[i] += double(each->count) * each->mean[i];
                squares[i] += double(each->count) * each->mean[i] * each->mean[i];
            }
        }
        for (int i = 0; i < 3; ++i) {
            mean[i] = float(sums[i] / count);
            const double error = squares[i] - sums[i] * sums[i] / count;
            if (error > widestError) widestError = error, widest = i;
        }
    }

    std::vector<Bin>::iterator begin, end;
    Channels mean{};
    double widestError = 0;
    int widest = 0;
};

// Splits the group with the greatest error at its mean until there are enough.
std::vector<Channels> chosenColors(std::vector<Bin> bins) {
    std::vector<Box> boxes{Box(bins.begin(), bins.end())};
    const auto byError = [](const Box& a, const Box& b) { return a.widestError < b.widestError; };
    while (boxes.size() < mostColors) {
        std::pop_heap(boxes.begin(), boxes.end(), byError);
        const Box box = boxes.back();
        const auto middle = std::partition(
            box.begin, box.end, [&](const Bin& each) { return each.mean[box.widest] < box.mean[box.widest]; });
        if (middle == box.begin || middle == box.end) break;
        boxes.back() = Box(box.begin, middle);
        std::push_heap(boxes.begin(), boxes.end(), byError);
        boxes.emplace_back(middle, box.end);
        std::push_heap(boxes.begin(), boxes.end(), byError);
    }
    std::vector<Channels> colors;
    for (const Box& box : boxes)
        colors.push_back(box.mean);
    return colors;
}

class Nearest {
public:
    explicit Nearest(const std::vector<Channels>& colors)
        : colors(colors)
        , known(binCount, -1) {}

    int operator()(const Channels& color) {
        int& result = known[bin(color)];
        if (result < 0) {
            float best = std::numeric_limits<float>::max();
            for (std::size_t i = 0; i < colors.size(); ++i) {
                float distance = 0;
                for (int k = 0; k < 3; ++k)
                    distance += (colors[i][k] - color[k]) * (colors[i][k] - color[k]);
                if (distance < best) best = distance, result = int(i);
            }
        }
        return result;
    }

private:
    const std::vector<Channels>& colors;
    std::vector<int> known;
};

const QRgb* rowOf(const QImage& image, int y) {
    return reinterpret_cast<const QRgb*>(image.constScanLine(y));
}

bool isClear(QRgb color) {
    return qAlpha(color) < 128;
}

struct ColorCount {
    explicit ColorCount(const QImage& image)
        : bins(binCount) {
        for (int y = 0; y < image.height(); ++y) {
            for (const QRgb *color = rowOf(image, y), *end = color + image.width(); color != end; ++color) {
                if (isClear(*color)) continue;
                if (exact.size() <= mostColors)
                    exact.try_emplace(*color | 0xFF000000, static_cast<unsigned char>(exact.size() + 1));
                const Channels value = channels(*color);
                Bin& counted = bins[bin(value)];
                ++counted.count;
                for (int i = 0; i < 3; ++i)
                    counted.mean[i] += (value[i] - counted.mean[i]) / counted.count;
            }
        }
        std::erase_if(bins, [](const Bin& each) { return each.count == 0; });
    }

    // Drawings and lettering often need no choice. Otherwise there are too many.
    std::unordered_map<QRgb, unsigned char> exact;
    std::vector<Bin> bins;
};

// What a pixel misses of its colour goes to those to the right and below.
void dither(const QImage& image, const std::vector<Channels>& colors, std::vector<unsigned char>& pixels) {
    const int width = image.width();
    Nearest nearest(colors);
    std::vector<Channels> errors(width + 2), errorsBelow(width + 2);
    for (int y = 0; y < image.height(); ++y) {
        const QRgb* const row = rowOf(image, y);
        for (int x = 0; x < width; ++x) {
            if (isClear(row[x])) continue;
            Channels wanted = channels(row[x]);
            for (int i = 0; i < 3; ++i)
                wanted[i] = std::clamp(wanted[i] + errors[x + 1][i], 0.0f, 255.0f);
            const int number = nearest(wanted);
            pixels[std::size_t(y) * width + x] = static_cast<unsigned char>(number + 1);
            for (int i = 0; i < 3; ++i) {
                const float error = (wanted[i] - colors[number][i]) / 16;
                errors[x + 2][i] += error * 7;
                errorsBelow[x][i] += error * 3;
                errorsBelow[x + 1][i] += error * 5;
                errorsBelow[x + 2][i] += error;
            }
        }
        errors = std::exchange(errorsBelow, std::vector<Channels>(width + 2));
    }
}

} // namespace

IndexedPicture::IndexedPicture(const QImage& image) {
    const QImage straight = image.convertToFormat(QImage::Format_ARGB32);
    const int width = straight.width(), height = straight.height();
    pixels.resize(std::size_t(width) * height);
    ColorCount count(straight);
    if (count.exact.size() <= mostColors) {
        palette.resize(count.exact.size() + 1);
        for (const auto& [color, number] : count.exact)
            palette[number] = color;
        for (int y = 0; y < height; ++y) {
            const QRgb* const row = rowOf(straight, y);
            for (int x = 0; x < width; ++x) {
                if (!isClear(row[x])) pixels[std::size_t(y) * width + x] = count.exact[row[x] | 0xFF000000];
            }
        }
        return;
    }
    const std::vector<Channels> colors = chosenColors(std::move(count.bins));
    palette.push_back(0);
    for (const auto& [red, green, blue] : colors)
        palette.push_back(qRgb(int(red + 0.5f), int(green + 0.5f), int(blue + 0.5f)));
    dither(straight, colors, pixels);
}
