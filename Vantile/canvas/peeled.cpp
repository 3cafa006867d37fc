/*
 * Draws the sticker as if each row were nearer to the eye by its own amount. rise() and eased()
 * give the growth of every row border, and from it the place of that border in the result. The
 * main loop then walks down the result, finds the two borders around each line and lets between()
 * blend four pixels and add light.
 */
#include "Vantile/canvas/peeled.h"

#include <QImage>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

namespace {

// Of a place that lies so far down the sticker: 0 on the ground, 1 all the way up.
double rise(double progress, double down) {
    // The top is all the way up at progress 0.5, just when the bottom starts: at 0.5, down 0, 0.5
    // and 1 give 1, 0.5 and 0.
    return 2 * std::clamp(progress - down / 2, 0.0, 0.5);
}

double eased(double time) {
    return time < 0.5 ? 4 * time * time * time : 1 - std::pow(2 - 2 * time, 3) / 2;
}

// Where the fold is, light falls on it.
double shine(double rise) {
    // Peaks at about 32 where the rise is 0.5; the high power keeps the band narrow, with only 0.5
    // left at a rise of 0.25.
    return 255 * std::pow(std::sin(std::numbers::pi * rise), 12) / 8;
}

using Pixel = std::array<double, 4>;

Pixel pixel(const QImage& image, int x, int y) {
    // Outside is transparent, so blending softens the edges.
    if (x < 0 || y < 0 || x >= image.width() || y >= image.height()) return {};
    const QRgb color = reinterpret_cast<const QRgb*>(image.constScanLine(y))[x];
    return {double(qRed(color)), double(qGreen(color)), double(qBlue(color)), double(qAlpha(color))};
}

QRgb between(const QImage& image, double x, double y, double light) {
    const double left = std::floor(x), top = std::floor(y), right = x - left, down = y - top;
    Pixel sum{};
    const auto add = [&](int dx, int dy, double part) {
        const Pixel one = pixel(image, int(left) + dx, int(top) + dy);
        for (std::size_t i = 0; i < sum.size(); ++i)
            sum[i] += part * one[i];
    };
    add(0, 0, (1 - right) * (1 - down));
    add(1, 0, right * (1 - down));
    add(0, 1, (1 - right) * down);
    add(1, 1, right * down);
    const double alpha = sum[3];
    // Colors are premultiplied, so none may exceed alpha, and light is scaled by it to leave clear
    // parts clear.
    const auto lit = [&](double color) { return int(std::min(color + light * alpha / 255, alpha) + 0.5); };
    return qRgba(lit(sum[0]), lit(sum[1]), lit(sum[2]), int(alpha + 0.5));
}

} // namespace

QImage peeled(const QImage& sticker, double progress, double lift) {
    const int width = sticker.width(), height = sticker.height();
    // Has room for the greatest growth: 100 pixels at a lift of 0.1 become 112. The lift must stay
    // below 1.
    QImage result(int(std::ceil(width / (1 - lift))), int(std::ceil(height / (1 - lift))),
                  QImage::Format_ARGB32_Premultiplied);
    result.fill(0);

    // What is nearer is larger. Rows keep their order, so that each one that is seen lies between two of the sticker.
    std::vector<double> growths, places;
    for (int row = 0; row <= height; ++row) {
        growths.push_back(1 / (1 - lift * eased(rise(progress, double(row) / height))));
        places.push_back((row - height / 2.0) * growths.back());
    }
    std::size_t row = 0;
    for (int y = 0; y < result.height(); ++y) {
        const double place = y + 0.5 - result.height() / 2.0;
        // Places only increase, so row never goes back. It stops at the last pair, which keeps row
        // + 1 valid.
        while (row + 2 < places.size() && places[row + 1] <= place)
            ++row;
        // Lines beyond the sticker stay transparent.
        if (place < places[row] || place > places[row + 1]) continue;
        const double from = double(row) + (place - places[row]) / (places[row + 1] - places[row]);
        const double light = shine(rise(progress, from / height));
        auto* line = reinterpret_cast<QRgb*>(result.scanLine(y));
        for (int x = 0; x < result.width(); ++x)
            line[x] = between(sticker, (x + 0.5 - result.width() / 2.0) / growths[row] + width / 2.0 - 0.5, from - 0.5,
                              light);
    }
    return result;
}
