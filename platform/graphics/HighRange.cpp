/*
 * Turns pixels stored with a high-range curve into ordinary 8-bit screen colours. Each channel
 * becomes light through a table, where 1 is white paper; then the primaries are converted,
 * highlights are pressed into the range of the screen, and a second table gives the screen value.
 * The tables are built once, at the first translation.
 */
#include "platform/graphics/HighRange.h"

#include "platform/graphics/Pixel.h"

#include <QImage>
#include <QRgba64>

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int quantizer = 16, hybridLogGamma = 18, usualPrimaries = 1;

// A white sheet of paper has 203 candelas for each square metre and counts as 1; lamps and the sun have up to 1000.
constexpr double paper = 203, brightest = 1000 / paper;

// Light of a stored value, 0…1: SMPTE ST 2084.
double lightOfQuantizer(double value) {
    const double root = std::pow(value, 1 / 78.84375);
    // Stops at 0, because a negative ratio has no fractional power. A value of 1 gives ratio 1, so
    // 10000 / 203, about 49 times paper white.
    const double ratio = std::max(root - 0.8359375, 0.0) / (18.8515625 - 18.6875 * root);
    return 10000 / paper * std::pow(ratio, 1 / 0.1593017578125);
}

// ITU-R BT.2100, hybrid log-gamma: what the camera saw, 0…1.
double lightOfHybrid(double value) {
    constexpr double a = 0.17883277, b = 1 - 4 * a, c = 0.55991073;
    // Both parts meet at 0.5 with 1/12.
    return value <= 0.5 ? value * value / 3 : (std::exp((value - c) / a) + b) / 12;
}

using Light = std::array<float, 4096>;
Light table(double light(double)) {
    Light values;
    for (std::size_t i = 0; i < values.size(); ++i)
        values[i] = float(light(double(i) / double(values.size() - 1)));
    return values;
}

// One entry more than steps, so that light 1 has its own: entry 16384 holds 255, entry 8192 holds
// 188.
constexpr int steps = 16384;
std::array<std::uint8_t, steps + 1> screenValues() {
    std::array<std::uint8_t, steps + 1> values;
    for (int i = 0; i <= steps; ++i) {
        const double light = double(i) / steps;
        const double value = light <= 0.0031308 ? 12.92 * light : 1.055 * std::pow(light, 1 / 2.4) - 0.055;
        values[std::size_t(i)] = std::uint8_t(std::lround(255 * value));
    }
    return values;
}

// By how much a pixel is dimmed whose strongest colour is this bright.
float dimmed(float light) {
    // Up to 0.75 nothing changes; above, the curve flattens so that `brightest` lands exactly on
    // 1. Paper white, 1, comes out at about 0.875.
    constexpr float knee = 0.75, room = 1 - knee, end = (float(brightest) - knee) / room;
    if (light <= knee) return 1;
    const float over = (light - knee) / room;
    return (knee + room * over * (1 + over / (end * end)) / (1 + over)) / light;
}

} // namespace

bool HighRange::isStoredBy(const Coding& coding) {
    return coding.transfer == quantizer || coding.transfer == hybridLogGamma;
}

void HighRange::translate(const QImage& deep, const Coding& coding, QImage& image) {
    static const Light perceptual = table(lightOfQuantizer), hybrid = table(lightOfHybrid);
    static const auto screen = screenValues();
    const bool isHybrid = coding.transfer == hybridLogGamma;
    const bool isWide = coding.primaries != usualPrimaries;
    // Any curve but hybrid is read as the quantizer, so isStoredBy should be asked first.
    const Light& light = isHybrid ? hybrid : perceptual;
    for (int y = 0; y < image.height(); ++y) {
        const auto* const source = reinterpret_cast<const QRgba64*>(deep.constScanLine(y));
        auto* const row = reinterpret_cast<Pixel*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x) {
            // The upper 12 of 16 bits choose one of the 4096 entries: 65535 >> 4 = 4095.
            float red = light[source[x].red() >> 4], green = light[source[x].green() >> 4],
                  blue = light[source[x].blue() >> 4];
            if (isHybrid) {
                // Screens show bright scenes with more contrast than the camera saw.
                const float seen = 0.2627F * red + 0.678F * green + 0.0593F * blue;
                // Full light gets a gain of about 4.93, a grey of 0.1 only 3.11, so it ends at
                // 0.31.
                const float gain = float(brightest) * std::pow(seen, 0.2F);
                red *= gain, green *= gain, blue *= gain;
            }
            if (isWide) {
                const float r = red, g = green, b = blue;
                // Each row adds up to about 1, so greys stay grey. Strong colours may turn
                // negative and are cut to 0 below.
                red = 1.6605F * r - 0.5876F * g - 0.0728F * b;
                green = -0.1246F * r + 1.1329F * g - 0.0083F * b;
                blue = -0.0182F * r - 0.1006F * g + 1.1187F * b;
            }
            // One factor for all three channels keeps their proportions, and with them the hue.
            const float scale = steps * dimmed(std::max({red, green, blue}));
            const auto value = [&](float channel) {
                return Pixel(screen[std::size_t(std::clamp(int(channel * scale + 0.5F), 0, steps))]);
            };
            row[x] = 0xff000000 | value(red) << 16 | value(green) << 8 | value(blue);
        }
    }
}
