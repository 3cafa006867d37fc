#include "PellamFoundation/shapeToCutOut.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <vector>

Ref<UIImage> shapeToCutOut(const Ref<UIImage>& image) {
    constexpr int largest = 1000, times = 3, reach = 4, taps = 2 * reach + 1;
    constexpr float softness = 2.2F, sharpness = 5;
    const Ref<UIImage> whole = upright(image);
    const QImage small = whole->cgImage()->pixels().convertToFormat(QImage::Format_Alpha8);
    if (std::max(small.width(), small.height()) > largest) return whole;

    // With a margin, so that each pixel has others around it.
    const int stride = small.width() + 2 * reach;
    std::vector<uchar> alphas;
    for (int y = -reach; y < small.height() + reach; ++y)
        for (int x = -reach; x < small.width() + reach; ++x)
            alphas.push_back(
                small.constScanLine(std::clamp(y, 0, small.height() - 1))[std::clamp(x, 0, small.width() - 1)]);
    const auto around = [&](int x, int y) { return alphas.data() + std::ptrdiff_t(y + reach) * stride + x + reach; };

    // Of the pixels around, for each of those that come from one.
    std::array<std::array<float, taps>, times> weights;
    const auto offset = [](int part) { return (float(part) + 0.5F) / times - 0.5F; };
    for (int part = 0; part < times; ++part) {
        auto& row = weights[std::size_t(part)];
        for (int i = 0; i < taps; ++i)
            row[std::size_t(i)] = std::exp(-std::pow((float(i - reach) - offset(part)) / softness, 2.0F) / 2);
        const float sum = std::accumulate(row.begin(), row.end(), 0.0F);
        std::ranges::transform(row, row.begin(), [sum](float weight) { return weight / sum; });
    }
    // The edge runs on evenly, but never further away from where it was than a step is high: so thin lines stay.
    const auto smooth = [&](const uchar* middle, int across, int down) {
        float mean = 0;
        for (int i = 0; i < taps; ++i) {
            const uchar* const row = middle + (i - reach) * stride - reach;
            mean += weights[std::size_t(down)][std::size_t(i)] *
                    std::inner_product(row, row + taps, weights[std::size_t(across)].begin(), 0.0F);
        }
        const auto at = [&](float x, float y) {
            const float left = std::floor(x), top = std::floor(y);
            const uchar* const corner = middle + int(top) * stride + int(left);
            return std::lerp(std::lerp(float(corner[0]), float(corner[1]), x - left),
                             std::lerp(float(corner[stride]), float(corner[stride + 1]), x - left), y - top);
        };
        constexpr float step = 0.6F;
        const float x = offset(across), y = offset(down);
        const auto [least, most] =
            std::minmax({at(x, y), at(x - step, y), at(x + step, y), at(x, y - step), at(x, y + step)});
        return std::clamp(127.5F + (mean - 127.5F) * sharpness, least, most);
    };
    QImage large(small.size() * times, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < small.height(); ++y) {
        std::array<QRgb*, times> rows;
        for (int part = 0; part < times; ++part)
            rows[std::size_t(part)] = reinterpret_cast<QRgb*>(large.scanLine(y * times + part));
        for (int x = 0; x < small.width(); ++x) {
            const uchar* const middle = around(x, y);
            bool isEven = true;
            for (int i = -reach; i <= reach && isEven; ++i)
                isEven = std::all_of(middle + i * stride - reach, middle + i * stride + reach + 1,
                                     [middle](uchar alpha) { return alpha == *middle; });
            for (int part = 0; part < times * times; ++part) {
                const int across = part % times, down = part / times;
                const auto alpha = isEven ? QRgb(*middle) : QRgb(std::lround(smooth(middle, across, down)));
                rows[std::size_t(down)][x * times + across] = alpha * 0x01010101U;
            }
        }
    }
    return make<UIImage>(make<CGImage>(std::move(large)), whole->scale() * times);
}
