/*
 * Turns a picture into a gray map of the same size, brighter where a pixel is closer to the
 * colour. The strength sets an exponent, and a table of powers is filled from it once; each pixel
 * then only looks up its likeness there.
 */
#include "MaskableView/colorWeights.h"

#include "platform/graphics/UIColor.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

namespace {

constexpr double leastStrength = 0.05;
constexpr double sharpest = 10, softest = 1.2;

} // namespace

QImage colorWeights(const QImage& picture, const UIColor& color, double strength) {
    // Strengths up to 0.05 give the exponent 10, strength 1 gives 1.2. A likeness of 0.9 then
    // keeps about 0.35 or 0.88 of the full weight.
    const double part = std::clamp((strength - leastStrength) / (1 - leastStrength), 0.0, 1.0);
    const double sharpness = sharpest + (softest - sharpest) * part;
    std::array<std::uint8_t, 1025> weights{};
    for (std::size_t i = 0; i < weights.size(); ++i)
        weights[i] = std::uint8_t(std::lround(255 * std::pow(double(i) / (weights.size() - 1), sharpness)));

    const auto red = float(color.red()), green = float(color.green()), blue = float(color.blue());
    const float length = std::hypot(red, green, blue), brightest = std::max({red, green, blue});
    const QImage source = picture.convertToFormat(QImage::Format_RGB32);
    QImage result(source.size(), QImage::Format_Grayscale8);
    for (int y = 0; y < source.height(); ++y) {
        const auto* pixels = reinterpret_cast<const QRgb*>(source.constScanLine(y));
        uchar* row = result.scanLine(y);
        for (int x = 0; x < source.width(); ++x) {
            const float r = float(qRed(pixels[x])) / 255, g = float(qGreen(pixels[x])) / 255;
            const float b = float(qBlue(pixels[x])) / 255;
            // Black has no hue: it is told from other colours by the brightness alone.
            const float hue = length > 0 ? (r * red + g * green + b * blue) /
                                               (length * std::max(std::sqrt(r * r + g * g + b * b), 0.001F))
                                         : 1;
            // Hue is the cosine between the two colours, so dark and bright red agree in it; the
            // second factor takes off the difference in brightness. Half red against full red
            // gives 1 * (1 - 0.5) = 0.5.
            const float likeness = std::clamp(hue, 0.0F, 1.0F) * (1 - std::abs(std::max({r, g, b}) - brightest));
            row[x] = weights[std::size_t(likeness * float(weights.size() - 1) + 0.5F)];
        }
    }
    return result;
}
