#include "PellamFoundation/BlurHash.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <array>
#include <cmath>
#include <numbers>

namespace {

using Color = std::array<float, 3>;

constexpr QLatin1String base83Alphabet{
    "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~"};

// Characters that stand for no digit are skipped.
int decodeBase83(QStringView digits) {
    int value = 0;
    for (const QChar digit : digits) {
        const auto place = base83Alphabet.indexOf(digit);
        if (place >= 0) value = value * 83 + int(place);
    }
    return value;
}

float signPow(float value, float exponent) {
    return std::copysign(std::pow(std::fabs(value), exponent), value);
}

float light(int channel) {
    const float value = float(channel) / 255;
    return value <= 0.04045F ? value / 12.92F : std::pow((value + 0.055F) / 1.055F, 2.4F);
}

int stored(float light) {
    const float value = std::clamp(light, 0.0F, 1.0F);
    return int(value <= 0.0031308F ? value * 12.92F * 255 + 0.5F
                                   : (1.055F * std::pow(value, 1 / 2.4F) - 0.055F) * 255 + 0.5F);
}

// How much of each wave there is at each place of a line.
std::vector<float> waves(int length, int count) {
    std::vector<float> values;
    for (int place = 0; place < length; ++place) {
        for (int wave = 0; wave < count; ++wave)
            values.push_back(std::cos(std::numbers::pi_v<float> * float(place) * float(wave) / float(length)));
    }
    return values;
}

} // namespace

Ref<UIImage> decodeBlurHash(const QString& text, CGSize size, float punch) {
    constexpr double most = 4096;
    if (text.size() < 6 || !(size.width >= 1 && size.height >= 1 && size.width <= most && size.height <= most))
        return nullptr;
    const QStringView hash = text;
    const int flag = decodeBase83(hash.first(1)), columns = flag % 9 + 1, rows = flag / 9 + 1;
    if (hash.size() != 4 + 2 * columns * rows) return nullptr;

    const float strength = float(decodeBase83(hash.sliced(1, 1)) + 1) / 166 * punch;
    const int average = decodeBase83(hash.sliced(2, 4));
    std::vector<Color> colors{{light(average >> 16 & 255), light(average >> 8 & 255), light(average & 255)}};
    for (int i = 1; i < columns * rows; ++i) {
        const int value = decodeBase83(hash.sliced(4 + 2 * i, 2));
        const auto part = [&](int step) { return signPow(float(step - 9) / 9, 2) * strength; };
        colors.push_back({part(value / 361), part(value / 19 % 19), part(value % 19)});
    }

    const int width = int(size.width), height = int(size.height);
    const std::vector<float> across = waves(width, columns), down = waves(height, rows);
    QImage picture(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Color sum{};
            for (int row = 0; row < rows; ++row) {
                for (int column = 0; column < columns; ++column) {
                    const float part = across[std::size_t(x * columns + column)] * down[std::size_t(y * rows + row)];
                    for (std::size_t channel = 0; channel < sum.size(); ++channel)
                        sum[channel] += colors[std::size_t(row * columns + column)][channel] * part;
                }
            }
            picture.setPixel(x, y, qRgb(stored(sum[0]), stored(sum[1]), stored(sum[2])));
        }
    }
    return make<UIImage>(make<CGImage>(std::move(picture)));
}
