#include "platform/media/Resampling.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace {

constexpr int lobes = 16;
constexpr int steps = 512;

// Half of a windowed sine cardinal, `steps` values for each lobe.
const std::array<float, lobes * steps + 2>& kernel() {
    static const auto values = [] {
        std::array<float, lobes * steps + 2> result{};
        result[0] = 1;
        for (int i = 1; i < lobes * steps; ++i) {
            const double x = std::numbers::pi * i / steps;
            const double window = 0.5 + 0.5 * std::cos(x / lobes);
            result[std::size_t(i)] = float(std::sin(x) / x * window);
        }
        return result;
    }();
    return values;
}

} // namespace

int Resampling::reach(double speed) {
    return int(std::ceil(lobes * std::max(speed, 1.0)));
}

void Resampling::read(const float* samples, double fraction, double speed, int channels, float* result) {
    // Played fast, high tones would pass the limit and come back as wrong ones: a wider kernel takes them out.
    const double density = 1 / std::max(speed, 1.0);
    const int width = reach(speed);
    std::fill_n(result, channels, 0.0f);
    for (int i = -width + 1; i <= width; ++i) {
        const double place = std::min(std::abs(i - fraction) * density, double(lobes)) * steps;
        const auto index = std::size_t(place);
        const auto between = float(place - double(index));
        const float weight = (kernel()[index] + (kernel()[index + 1] - kernel()[index]) * between) * float(density);
        const float* sample = samples + (i + width) * channels;
        for (int channel = 0; channel < channels; ++channel)
            result[channel] += sample[channel] * weight;
    }
}
