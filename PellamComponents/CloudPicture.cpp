#include "PellamComponents/CloudPicture.h"

#include "platform/graphics/CGImage.h"

#include <QImage>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

namespace {

using Color = std::array<float, 3>;

constexpr Color color(unsigned rgb) {
    return {float(rgb >> 16 & 255), float(rgb >> 8 & 255), float(rgb & 255)};
}

constexpr Color ground = color(0x13110F);

struct Cloud {
    CGRect place;
    Color color;
};

// On a screen of 390 × 844, from back to front.
const std::array clouds{
    Cloud{{-150, -100, 380, 350}, color(0x4E3410)}, Cloud{{170, -120, 360, 290}, color(0x2E2019)},
    Cloud{{240, 250, 300, 330}, color(0x231D24)},   Cloud{{-140, 380, 300, 330}, color(0x2B1C18)},
    Cloud{{170, 600, 360, 330}, color(0x1A2028)},   Cloud{{-60, 780, 300, 200}, color(0x2A1D10)},
};
constexpr CGSize designed{390, 844};
constexpr CGSize way{30, 20};
constexpr double round = 40;
constexpr double turn = 2 * std::numbers::pi;

// So blurred a picture needs few pixels: one for so many points.
constexpr double grain = 10;

struct Field {
    int width, height;
    std::vector<Color> pixels;
    Color& at(int x, int y) { return pixels[std::size_t(y * width + x)]; }
    const Color& at(int x, int y) const { return pixels[std::size_t(y * width + x)]; }
};

// With a border of three sigmas, since light comes in from beyond the edges, too.
Field paint(CGSize size, double border, double time) {
    Field field{int(std::ceil((size.width + 2 * border) / grain)) + 1,
                int(std::ceil((size.height + 2 * border) / grain)) + 1,
                {}};
    field.pixels.assign(std::size_t(field.width * field.height), ground);
    const double across = size.width / designed.width, down = size.height / designed.height;
    for (std::size_t i = 0; i < clouds.size(); ++i) {
        const Cloud& cloud = clouds[i];
        // Each begins at another point of its way, so that the light never moves as a whole.
        const double start = turn * double(i) / clouds.size(), now = start + turn * time / round;
        const double middleX = cloud.place.midX() + way.width / 2 * (std::cos(now) - std::cos(start));
        const double middleY = cloud.place.midY() + way.height / 2 * (std::sin(now) - std::sin(start));
        for (int y = 0; y < field.height; ++y) {
            for (int x = 0; x < field.width; ++x) {
                const double dx = ((x * grain - border) / across - middleX) / (cloud.place.width() / 2);
                const double dy = ((y * grain - border) / down - middleY) / (cloud.place.height() / 2);
                // One pixel of the field wide, the edge passes smoothly over it.
                const double inside = (1 - std::hypot(dx, dy)) * cloud.place.width() / 2 / grain + 0.5;
                const float part = float(std::clamp(inside, 0.0, 1.0));
                Color& pixel = field.at(x, y);
                for (std::size_t c = 0; c < 3; ++c)
                    pixel[c] += (cloud.color[c] - pixel[c]) * part;
            }
        }
    }
    return field;
}

Field blurred(const Field& field, double sigma) {
    const int reach = int(std::ceil(3 * sigma));
    std::vector<float> weights;
    float sum = 0;
    for (int i = -reach; i <= reach; ++i) {
        weights.push_back(float(std::exp(-i * i / (2 * sigma * sigma))));
        sum += weights.back();
    }
    const auto pass = [&](const Field& from, int stepX, int stepY) {
        Field to = from;
        for (int y = 0; y < from.height; ++y) {
            for (int x = 0; x < from.width; ++x) {
                Color all{};
                for (int i = -reach; i <= reach; ++i) {
                    const Color& near = from.at(std::clamp(x + i * stepX, 0, from.width - 1),
                                                std::clamp(y + i * stepY, 0, from.height - 1));
                    for (std::size_t c = 0; c < 3; ++c)
                        all[c] += near[c] * weights[std::size_t(i + reach)];
                }
                for (float& value : all)
                    value /= sum;
                to.at(x, y) = all;
            }
        }
        return to;
    };
    return pass(pass(field, 1, 0), 0, 1);
}

} // namespace

Ref<CGImage> cloudPicture(CGSize size, double scale, double blur, double time) {
    const double border = 3 * blur;
    const Field field = blurred(paint(size, border, time), blur / grain);
    const int width = int(std::ceil(size.width * scale)), height = int(std::ceil(size.height * scale));
    QImage image(width, height, QImage::Format_RGB32);

    struct Column {
        int left;
        float part;
    };
    std::vector<Column> columns;
    for (int x = 0; x < width; ++x) {
        const double place = ((x + 0.5) / scale + border) / grain;
        columns.push_back({int(place), float(place - std::floor(place))});
    }
    std::vector<Color> row(std::size_t(field.width));
    // The same noise in every picture: it hides the steps between two shades and never flickers.
    std::uint32_t noise = 1;
    for (int y = 0; y < height; ++y) {
        const double place = ((y + 0.5) / scale + border) / grain;
        const int top = int(place);
        const float part = float(place - top);
        for (int x = 0; x < field.width; ++x) {
            for (std::size_t c = 0; c < 3; ++c)
                row[std::size_t(x)][c] = field.at(x, top)[c] + (field.at(x, top + 1)[c] - field.at(x, top)[c]) * part;
        }
        auto* pixels = reinterpret_cast<std::uint32_t*>(image.scanLine(y));
        for (int x = 0; x < width; ++x) {
            noise = noise * 1664525 + 1013904223;
            const float dither = float(noise >> 8) * (1.0f / (1 << 24));
            const Color& left = row[std::size_t(columns[std::size_t(x)].left)];
            const Color& right = row[std::size_t(columns[std::size_t(x)].left) + 1];
            std::uint32_t pixel = 255;
            for (std::size_t c = 0; c < 3; ++c)
                pixel =
                    pixel << 8 | std::uint32_t(left[c] + (right[c] - left[c]) * columns[std::size_t(x)].part + dither);
            pixels[x] = pixel;
        }
    }
    return make<CGImage>(image);
}
